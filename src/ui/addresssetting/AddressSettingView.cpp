#include "ui/addresssetting/AddressSettingView.h"

#include "fdt/DtmNotification.h"
#include "platform/Numbers.h"
#include "ui/addresssetting/AddressSettingEditModel.h"
#include "ui/addresssetting/ChangeDTMAddressDialog.h"
#include "ui/framework/DtmInfo.h"
#include "ui/framework/Metrics.h"
#include "ui/framework/PushButton.h"
#include "ui/framework/QtText.h"
#include "ui/framework/TextProvider.h"
#include "ui/framework/UIController.h"
#include "ui/framework/views/SortedList.h"

#include <QVBoxLayout>

#include <algorithm>

enum Column : int
{
    Address,
    Tag,
    DeviceType,
    Manufacturer
};

struct CAddressSettingView::DtmRow final : SortedRow // The sort key is the address.
{
    Text identity;
};

CAddressSettingView::CAddressSettingView(const CAddressSettingEditModel& model, const CTextProvider& texts,
                                         bool areDialogsAllowed)
    : m_model(model),
      m_list(new CSortedList(&GetContentWidget(),
                             {texts.GetText(u"DTM_LIST_ADDRESS"), texts.GetText(u"DTM_LIST_TAG"),
                              texts.GetText(u"DTM_LIST_DEVICE_TYPE"), texts.GetText(u"DTM_LIST_MANUFACTURER")})),
      m_changeButton(new PushButton(&GetContentWidget())),
      m_areDialogsAllowed(areDialogsAllowed)
{
    SetTextResource(&texts);
    constexpr QRect list = DialogUnitsToPixels(7, 7, 391, 206), button = DialogUnitsToPixels(7, 218, 66, 16);
    m_changeButton->setText(EscapeButtonText(texts.GetText(u"BUTTON_CHANGE_ADDRESS")));
    m_changeButton->setMinimumSize(std::max(button.width(), m_changeButton->sizeHint().width() + 12), button.height());
    auto* layout = new QVBoxLayout(&GetContentWidget());
    layout->setContentsMargins(list.x(), list.y(), list.x(),
                               VerticalDialogUnitsToPixels(241) - button.y() - button.height());
    layout->setSpacing(button.y() - list.y() - list.height());
    layout->addWidget(m_list);
    layout->addWidget(m_changeButton, 0, Qt::AlignLeft);
    setFocusProxy(m_list);

    connect(m_list, &QTreeWidget::itemSelectionChanged, this, [this] { UpdateControls(); });
    connect(m_list, &QTreeWidget::itemDoubleClicked, this, [this] { OpenChangeAddressDialog(); });
    connect(m_changeButton, &QPushButton::clicked, this, [this] { OpenChangeAddressDialog(); });
}

void CAddressSettingView::ClearList()
{
    const DtmRow* row = GetSelectedRow();
    m_identityToReselect = row ? row->identity : Text();
    m_list->clear();
    m_list->FitColumnWidths();
}

bool CAddressSettingView::AddDtmRow(const ListedDtm& dtm)
try {
    const auto address = ParseNumber<std::int32_t>(dtm.address);
    auto* row = new DtmRow;
    row->sortKey = address;
    row->identity = dtm.identity;
    row->setText(Address, ToQt(dtm.address));
    row->setText(Tag, ToQt(dtm.tag));
    row->setText(DeviceType, ToQt(dtm.deviceType));
    row->setText(Manufacturer, ToQt(dtm.manufacturer));
    m_list->addTopLevelItem(row);
    if (row->identity == m_identityToReselect) m_list->setCurrentItem(row);
    m_list->FitColumnWidths();
    return true;
} catch (...) {
    return false;
}

CAddressSettingView::DtmRow* CAddressSettingView::GetSelectedRow() const
{
    return static_cast<DtmRow*>(m_list->selectedItems().value(0));
}

CAddressSettingView::DtmRow* CAddressSettingView::FindRow(const Text& identity) const
{
    for (int i = 0; i < m_list->topLevelItemCount(); ++i)
        if (auto* row = static_cast<DtmRow*>(m_list->topLevelItem(i)); row->identity == identity) return row;
    return nullptr;
}

void CAddressSettingView::SetUIController(CUIController* controller)
{
    CApplicationViewBase::SetUIController(controller);
    if (controller) UpdateControls();
}

void CAddressSettingView::UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText)
{
    if (notificationCode != DtmNotification::DtmInfoChanged) return;
    const DtmInfo info = ParseDtmInfo(notificationText);
    m_isPortInUse = info.IsCommunicationSet().value_or(m_isPortInUse);
    m_areDialogsAllowed = info.isPrivateDialogEnabled.value_or(m_areDialogsAllowed);
    UpdateControls();
}

void CAddressSettingView::UpdateControls()
{
    m_list->setEnabled(!m_isPortInUse && GetUIController() && GetUIController()->IsEditable());
    m_changeButton->setEnabled(MayChangeAddress());
}

bool CAddressSettingView::MayChangeAddress() const
{
    return m_list->isEnabled() && m_areDialogsAllowed && GetSelectedRow();
}

void CAddressSettingView::OpenChangeAddressDialog()
{
    constexpr std::u16string_view c_typeWithWideRange = u"Zorvik KX20 Multiplexer";
    const DtmRow* row = MayChangeAddress() ? GetSelectedRow() : nullptr;
    if (!row || row->text(DeviceType).isEmpty() || row->sortKey < 0 || row->sortKey > 255) return;
    CUIController& controller = *GetUIController();
    const CUIController::DeletionGuard guard(controller);
    // Copy the data, because the DTM may replace all rows while the dialog is open.
    const Text identity = row->identity;
    const int address = row->sortKey;
    const bool hasWideAddressRange = EqualsIgnoringCase(FromQt(row->text(DeviceType)), c_typeWithWideRange);
    // Move the focus to the list, because the Change button may be disabled while the dialog is open. If a disabled
    // button had the focus, the window would not respond to the keyboard.
    m_list->setFocus();
    CChangeDTMAddressDialog dialog(*GetTextResource(), address, hasWideAddressRange);
    // The dialog reads its texts from the DTM. If the window was closed during these calls, GetUIController() returns
    // null and RunModal() returns immediately.
    if (controller.RunModal(dialog) != QDialog::Accepted || dialog.GetAddress() == address) return;
    ChangeAddress(identity, address, dialog.GetAddress());
}

void CAddressSettingView::ChangeAddress(const Text& identity, int oldAddress, int newAddress)
{
    enum Result : std::uint8_t
    {
        Changed,
        NoSuchDtm,
        NotChanged
    };
    // GetDtmAccess() calls the DTM, which may replace all rows, so call it first.
    const ComPtr<IAddressSettingAccess> dtm = m_model.GetDtmAccess();
    const DtmRow* before = FindRow(identity);
    if (!dtm || !before || before->text(Address) != QString::number(oldAddress)) return;
    Bstr tag;
    std::uint8_t result = NotChanged;
    if (Failed(dtm->ChangeDtmAddress(Bstr(identity).Get(), static_cast<std::uint8_t>(newAddress), tag.Out(), &result)))
        result = NotChanged;
    if (!GetUIController()) return; // The frame application closed the window during ChangeDtmAddress().
    // The DTM may have replaced all rows during ChangeDtmAddress(), so find the row again.
    DtmRow* row = FindRow(identity);
    if (result == Changed && row) {
        row->sortKey = newAddress;
        row->setText(Address, QString::number(newAddress));
        row->setText(Tag, ToQt(tag.View()));
        m_list->FitColumnWidths();
        m_list->setCurrentItem(row);
    }
    if (result == NoSuchDtm) {
        delete row;
        // Clear the selection, because Qt has selected the next DTM and the user might change it by mistake.
        m_list->setCurrentItem(nullptr);
        dtm->ShowMessage(Bstr(u"The DTM has been removed.").Get());
    }
    if (result == NotChanged) dtm->ShowMessage(Bstr(u"There is an error when changing address of a DTM.").Get());
}
