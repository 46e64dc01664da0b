#include "ui/addresssetting/AddressSettingEditModel.h"

#include "fdt/DtmNotification.h"
#include "ui/framework/ActionArea.h"
#include "ui/framework/DtmInfo.h"
#include "ui/framework/IdentificationArea.h"
#include "ui/framework/TextProvider.h"
#include "ui/framework/UIController.h"

static constexpr int c_view = 1;

void CAddressSettingEditModel::CreateUI()
{
    CUIController& controller = *GetUIController();
    CActionArea& actions = *controller.GetActionArea();
    CIdentificationArea& identification = *controller.GetIdentificationArea();
    const CTextProvider& texts = *GetTextResource();
    const ComPtr<IAddressSettingAccess> access = GetDtmAccess();
    if (!access) throw ComError(E_POINTER);
    controller.HideToolbar(true);
    controller.LoadLayout(u"<UILayoutDescription><NavigationArea hide='1'>"
                          u"<Entry label='Address Setting' assignedApplicationViewId='1'/>"
                          u"</NavigationArea></UILayoutDescription>");
    VARIANT_BOOL areDialogsAllowed = VARIANT_FALSE;
    ThrowIfFailed(access->IsPrivateDialogEnabled(&areDialogsAllowed));
    if (!AddView(c_view, std::make_unique<CAddressSettingView>(*this, texts, areDialogsAllowed == VARIANT_TRUE)))
        return;
    controller.ActivateView(c_view);

    actions.AddButton(Help, texts.GetText(u"BUTTON_HELP"));
    actions.AddButton(Close, texts.GetText(u"BUTTON_CLOSE"));
    actions.EnableButton(Help, areDialogsAllowed == VARIANT_TRUE);
    ShowIdentification();
    Bstr info;
    ThrowIfFailed(access->GetInfoText(info.Out()));
    identification.SetInfoText(info.View());

    if (!GetDtm()) return; // The frame application closed the window during one of the COM calls above.
    // Call RegisterUI() last: the DTM may call AddDtm() before RegisterUI() returns, so the view must already exist.
    ThrowIfFailed(access->RegisterUI(m_ownerControl));
}

void CAddressSettingEditModel::UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText)
{
    if (notificationCode != DtmNotification::DtmInfoChanged) return;
    if (const std::optional<bool> areDialogsAllowed = ParseDtmInfo(notificationText).isPrivateDialogEnabled)
        GetUIController()->GetActionArea()->EnableButton(Help, *areDialogsAllowed);
}

bool CAddressSettingEditModel::OnActionEvent(CActionEvent& event)
{
    constexpr std::u16string_view helpTopic = u"6";
    switch (event.GetActionId()) {
    case Help:
        if (const auto access = GetDtmAccess()) ThrowIfFailed(access->OpenOnlineHelp(Bstr(helpTopic).Get()));
        return true;
    case Close:
        RequestClose();
        return true;
    default:
        return false;
    }
}

CAddressSettingView* CAddressSettingEditModel::GetListView() const
{
    return GetUIController() ? dynamic_cast<CAddressSettingView*>(GetUIController()->GetView(c_view)) : nullptr;
}

HRESULT CAddressSettingEditModel::ClearDtmList() const
{
    if (CAddressSettingView* list = GetListView()) list->ClearList();
    return S_OK;
}

HRESULT CAddressSettingEditModel::AddDtm(const ListedDtm& dtm) const
{
    CAddressSettingView* list = GetListView();
    return !list || list->AddDtmRow(dtm) ? S_OK : E_FAIL;
}
