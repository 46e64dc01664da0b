/*
 * Builds the window around a single view and four buttons, and turns button clicks into saving,
 * closing or opening the help. Whether OK and Apply are enabled depends on the communication state
 * of the DTM and on IsEditable(). CreateUI() sets the first state, and UpdateUI() adjusts it when
 * the DTM reports a change. Saving itself is left to the view.
 */
#include "ui/configuration/ConfigurationEditModel.h"

#include "fdt/DtmNotification.h"
#include "ui/configuration/ConfigurationView.h"
#include "ui/framework/ActionArea.h"
#include "ui/framework/DtmInfo.h"
#include "ui/framework/TextProvider.h"
#include "ui/framework/UIController.h"

// Must equal assignedApplicationViewId in the layout that CreateUI() loads.
static constexpr int c_view = 1;

void CConfigurationEditModel::CreateUI()
{
    // Null if Shutdown() came first or the DTM lacks the interface. Nothing is built then.
    if (!GetDtmServices()) return;
    CUIController& controller = *GetUIController();
    CActionArea& actions = *controller.GetActionArea();
    m_dtmAccess = GetDtmServices().As<ITavrelAccess>();
    controller.HideToolbar(true);
    controller.LoadLayout(u"<UILayoutDescription><NavigationArea hide='1'>"
                          u"<Entry label='Configuration' assignedApplicationViewId='1'/>"
                          u"</NavigationArea></UILayoutDescription>");
    if (!AddView(c_view, std::make_unique<CConfigurationView>(*this, *GetTextResource()))) return;
    controller.ActivateView(c_view);

    const CTextProvider& texts = *GetTextResource();
    actions.AddButton(Help, texts.GetText(u"BUTTON_HELP", u"Help"));
    actions.AddButton(Ok, texts.GetText(u"BUTTON_OK", u"OK"));
    actions.AddButton(Cancel, texts.GetText(u"BUTTON_CANCEL", u"Cancel"));
    actions.AddButton(ApplyNow, texts.GetText(u"BUTTON_APPLY", u"Apply"));
    ShowIdentification();

    // Without ITavrelAccess this stays VARIANT_FALSE, and the Help button is disabled.
    VARIANT_BOOL areDialogsAllowed = VARIANT_FALSE;
    if (m_dtmAccess) m_dtmAccess->IsPrivateDialogEnabled(&areDialogsAllowed);
    actions.EnableButton(Help, areDialogsAllowed == VARIANT_TRUE);
    EnableSaveButtons(!IsCommunicationSet());
}

void CConfigurationEditModel::Shutdown()
{
    // This class holds its own reference to the DTM, so it must release it in addition to those of
    // the base class.
    m_dtmAccess = nullptr;
    CEditModelBase::Shutdown();
}

void CConfigurationEditModel::UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText)
{
    if (notificationCode != DtmNotification::DtmInfoChanged) return;
    const DtmInfo info = ParseDtmInfo(notificationText);
    if (info.isPrivateDialogEnabled)
        GetUIController()->GetActionArea()->EnableButton(Help, *info.isPrivateDialogEnabled);
    // A notification without a connection state gives nullopt and leaves the buttons as they are.
    // A notification with only isPrivateDialogEnabled='1' thus enables Help and nothing else.
    if (const auto isCommunicationSet = info.IsCommunicationSet()) EnableSaveButtons(!*isCommunicationSet);
}

bool CConfigurationEditModel::IsCommunicationSet() const
{
    // Asks the DTM on each call. An unknown state counts as no communication.
    return RequestDtmInfo(GetDtmServices()).IsCommunicationSet().value_or(false);
}

void CConfigurationEditModel::EnableSaveButtons(bool enable) const
{
    CActionArea* actions = GetUIController()->GetActionArea();
    // `enable` is only a request: if IsEditable() is false, for example for an observer, both
    // buttons are disabled anyway.
    for (const int button : {Ok, ApplyNow})
        if (actions) actions->EnableButton(button, enable && IsEditable());
}

bool CConfigurationEditModel::OnActionEvent(CActionEvent& event)
{
    constexpr std::u16string_view helpTopic = u"2";
    switch (event.GetActionId()) {
    case Help:
        if (m_dtmAccess) m_dtmAccess->OpenOnlineHelp(Bstr(helpTopic).Get());
        return true;
    case Ok:
        // Closes only after a successful save, so that the user can see the view's error message
        // and choose again.
        if (Apply()) RequestClose();
        return true;
    case Cancel:
        RequestClose();
        return true;
    case ApplyNow:
        Apply();
        return true;
    default:
        return false;
    }
}

bool CConfigurationEditModel::Apply() const
{
    // A missing view gives null, which counts as success because there is nothing to save. OK then
    // still closes the window.
    auto* view = dynamic_cast<CConfigurationView*>(GetUIController()->GetView(c_view));
    return !view || view->ApplyAddress();
}
