/*
 * Offers the permitted addresses in a list and writes the selected one to the DTM only when
 * ApplyAddress() is called. Until then, an icon marks a selection that differs from
 * m_storedAddress, the last address known to be in the DTM. That field is set when the list is
 * filled, when the window is shown and after a successful save, and the icon must be updated after
 * each of these. The list is locked while the DTM has a communication path or the model is not
 * editable.
 */
#include "ui/configuration/ConfigurationView.h"

#include "fdt/DtmNotification.h"
#include "fdt/ITavrelAccess2.h"
#include "platform/Numbers.h"
#include "ui/configuration/ConfigurationEditModel.h"
#include "ui/framework/DtmInfo.h"
#include "ui/framework/Metrics.h"
#include "ui/framework/QtText.h"
#include "ui/framework/SharedIcons.h"
#include "ui/framework/TextProvider.h"
#include "ui/framework/UIController.h"
#include "ui/framework/controls/DropDownList.h"

#include <QLabel>
#include <QTimer>

#include <algorithm>

// Replaces only the first occurrence and returns the text unchanged if there is none. With 0 and
// 63, "{0}...{1}" becomes "0...63" after two calls.
static Text Replace(Text text, std::u16string_view placeholder, int number)
{
    const std::size_t place = text.find(placeholder);
    return place == Text::npos ? text : text.replace(place, placeholder.size(), NumberToText(number));
}

CConfigurationView::CConfigurationView(const CConfigurationEditModel& model, const CTextProvider& texts)
    : m_model(model),
      m_addresses(new DropDownList(&GetContentWidget(), 16)),
      m_unsavedIcon(CreatePlainTextLabel(&GetContentWidget())),
      m_rangeDescription(CreatePlainTextLabel(&GetContentWidget())),
      m_error(CreatePlainTextLabel(&GetContentWidget()))
{
    QLabel* label = CreatePlainTextLabel(&GetContentWidget());
    label->setText(ToQt(texts.GetText(u"RS485_ADDRESS", u"RS485 Address")));
    label->setGeometry(DialogUnitsToPixels(7, 21, 61, 12));
    m_unsavedIcon->setGeometry(DialogUnitsToPixels(72, 20, 12, 12));
    m_addresses->setGeometry(DialogUnitsToPixels(91, 20, 75, 15));
    label->setBuddy(m_addresses);
    m_rangeDescription->setGeometry(DialogUnitsToPixels(174, 20, 106, 28));
    m_rangeDescription->setAlignment(Qt::AlignTop | Qt::AlignLeft);
    m_rangeDescription->setWordWrap(true);
    m_error->setGeometry(137, 85, 284, 32);
    m_error->setWordWrap(true);
    m_error->setText(ToQt(texts.GetText(u"ATTENTION_RS485_ADDRESS", u"Failed to save the address to the DTM!")));
    m_error->hide();

    // Runs before the signal is connected, so filling the list does not update the icon for each
    // change. It also sets the range description, whose height is measured next.
    FillAddressList(texts);
    // A long translation may wrap onto more lines than the planned height holds. The label then
    // grows downwards and keeps its width.
    m_rangeDescription->resize(
        m_rangeDescription->width(),
        std::max(m_rangeDescription->height(), m_rangeDescription->heightForWidth(m_rangeDescription->width())));
    connect(m_addresses, &QComboBox::currentIndexChanged, this, [this] { UpdateUnsavedIcon(); });
    SetContentSize({HorizontalDialogUnitsToPixels(290), VerticalDialogUnitsToPixels(78)});
    setFocusProxy(m_addresses);
}

void CConfigurationView::FillAddressList(const CTextProvider& texts)
{
    // These limits remain in force if the DTM does not implement ITavrelAccess2.
    std::int16_t lowest = 0, highest = 63;
    const ComPtr<ITavrelAccess> dtm = m_model.GetDtmAccess();
    if (const auto model = dtm.As<ITavrelAccess2>()) ThrowIfFailed(model->GetDTMShortAddressRange(&lowest, &highest));
    const Text description =
        texts.GetText(u"MUX_RS485_ADDR_DESC", u"The address of the multiplexer unit in range {0}...{1}");
    m_rangeDescription->setText(ToQt(Replace(Replace(description, u"{0}", lowest), u"{1}", highest)));

    // Without a DTM, the lowest address counts as the stored one.
    std::int16_t address = lowest;
    VARIANT_BOOL ignored = VARIANT_FALSE;
    if (dtm) ThrowIfFailed(dtm->GetDTMShortAddress(&address, &ignored));
    m_storedAddress = QString::number(address);
    // The counter is an int, so it can pass `highest` even if that is the largest 16-bit value.
    for (int each = lowest; each <= highest; ++each)
        m_addresses->AddEntry(QString::number(each));
    // findText() returns -1 if the stored address is outside the range. With 126 stored and the
    // range 0 to 63, the list shows 0 and the icon marks it as unsaved.
    m_addresses->setCurrentIndex(std::max(0, m_addresses->findText(m_storedAddress)));
    UpdateUnsavedIcon();
}

void CConfigurationView::showEvent(QShowEvent* event)
{
    CApplicationViewBase::showEvent(event);
    // Another window may have changed the address, so read the address again. Call the DTM later, because the window
    // may be closed during the call, and Qt does not allow that while it shows the window.
    QTimer::singleShot(0, this, [this] { ReadAddress(); });
}

void CConfigurationView::ReadAddress()
{
    if (!GetUIController()) return;
    // Must exist before the DTM is called, because the window may be closed during the call and
    // the code below still uses this view.
    const CUIController::DeletionGuard guard(*GetUIController());
    const ComPtr<ITavrelAccess> dtm = m_model.GetDtmAccess();
    std::int16_t address = 0;
    VARIANT_BOOL isKnown = VARIANT_FALSE;
    // If the address cannot be read, the selection and m_storedAddress stay as they are.
    if (!dtm || Failed(dtm->GetDTMShortAddress(&address, &isKnown)) || isKnown != VARIANT_TRUE) return;
    // Compare before m_storedAddress is overwritten. If 5 was stored and is still selected, and
    // the DTM now reports 7, the list moves to 7. If the user had selected 9, it stays at 9 and
    // remains marked as unsaved.
    const bool hasChoice = m_addresses->currentText() != m_storedAddress;
    m_storedAddress = QString::number(address);
    // Show the new address, unless the user has selected another one and not saved it yet.
    if (!hasChoice) m_addresses->setCurrentText(m_storedAddress);
    // Needed even if the selection stays the same: no signal is sent then, but the stored address
    // may have changed.
    UpdateUnsavedIcon();
}

void CConfigurationView::UpdateUnsavedIcon()
{
    constexpr int c_attention = 35;
    const bool isStored = m_addresses->currentText() == m_storedAddress;
    // A null pixmap removes the icon.
    m_unsavedIcon->setPixmap(isStored ? QPixmap()
                                      : CSharedIcons::GetIcon(c_attention).pixmap(QSize(16, 16), devicePixelRatio()));
}

bool CConfigurationView::ApplyAddress()
{
    const ComPtr<ITavrelAccess> dtm = m_model.GetDtmAccess();
    if (!dtm) return false;
    VARIANT_BOOL isStored = VARIANT_FALSE;
    // `isStored` starts as VARIANT_FALSE, so a call that fails without setting it counts as a
    // rejection.
    dtm->SetDTMShortAddress(static_cast<std::int16_t>(m_addresses->currentText().toInt()), &isStored);
    // Also hides the message of an earlier attempt once saving succeeds.
    m_error->setVisible(isStored != VARIANT_TRUE);
    if (isStored != VARIANT_TRUE) return false;
    m_storedAddress = m_addresses->currentText();
    UpdateUnsavedIcon();
    return true;
}

void CConfigurationView::SetUIController(CUIController* controller)
{
    CApplicationViewBase::SetUIController(controller);
    if (controller) EnableView(true);
}

void CConfigurationView::UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText)
{
    if (notificationCode != DtmNotification::DtmInfoChanged) return;
    // A notification that does not mention the connection state leaves the list as it is.
    if (const auto isCommunicationSet = ParseDtmInfo(notificationText).IsCommunicationSet())
        EnableView(!*isCommunicationSet);
}

void CConfigurationView::EnableView(bool allowEditing)
{
    // `allowEditing` can only lock the list, not force it open. If it is true, the model asks the
    // DTM for its current state. If it is false, the DTM is not called.
    m_addresses->setEnabled(allowEditing && !m_model.IsCommunicationSet() && m_model.IsEditable());
}
