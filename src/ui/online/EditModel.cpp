/*
 * Connects the parameter interface of the DTM to the views. CreateUI() obtains the interface and
 * loads the first layout, and view requests load further ones. An activated view is filled with
 * the data the DTM returns at once, then a read is requested for each parameter in it, and
 * UpdateUI() passes on changed values as they are reported. Edits of all kinds end in SetValue().
 * Without the interface, before CreateUI() or after Shutdown(), the methods that need it do
 * nothing.
 */
#include "ui/online/EditModel.h"

#include "platform/Numbers.h"
#include "platform/Xml.h"
#include "ui/framework/ActionArea.h"
#include "ui/framework/IdentificationArea.h"
#include "ui/framework/TextProvider.h"
#include "ui/framework/UIController.h"
#include "ui/framework/controls/FdtTextControl.h"
#include "ui/framework/views/FdtControlFactory.h"
#include "ui/framework/views/IApplicationView.h"

static constexpr std::int32_t c_online = 2; // The mode of all requests for parameters: the values of the device.
static constexpr std::int32_t c_readParameter = 4, c_parameterWasSet = 5;

void CEditModel::CreateUI()
{
    CUIController& controller = *GetUIController();
    // Registered before any layout is loaded, so that CreateControl() below can supply the number
    // fields.
    controller.GetControlFactory().SetCustomFactory(this);
    controller.SetNavigationPaneRatio(0.25);
    controller.HideToolbar(true);
    ShowIdentification();
    controller.GetActionArea()->AddButton(Close, GetTextResource()->GetText(u"BUTTON_CLOSE"));

    m_parameters = GetDtm().As<IParameterAccess>();
    // Without the interface, the window still has its identification area and the Close button,
    // but no layout.
    if (!m_parameters) return;
    Bstr layout;
    Check(m_parameters->GetLayoutDescription(Bstr(GetProgId()).Get(), c_online, layout.Out()));
    controller.LoadLayout(layout);
}

void CEditModel::ShowIdentification()
{
    const ComPtr<IDTMBaseServices> services = GetDtmServices();
    const auto item = [&](std::u16string_view name) {
        Variant value;
        if (services) services->GetItem(Bstr(name).Get(), value.Out());
        // An item that does not come back as a string is shown as empty text.
        return value.Type() == VT_BSTR ? VariantToText(value) : Text();
    };
    CIdentificationArea& identification = *GetUIController()->GetIdentificationArea();
    identification.SetManufacturer(item(u"Manufacturer"));
    identification.SetDeviceImageFromFile(item(u"DeviceImagePath"));
    identification.SetCompanyLogoFromFile(item(u"CompanyLogoPath"));
}

void CEditModel::Shutdown()
{
    // From here on, late notifications and edits find a null pointer and return early.
    m_parameters = nullptr;
    CEditModelBase::Shutdown();
}

void CEditModel::UpdateUI(std::int32_t code, std::u16string_view text)
{
    if (code != 100 || !m_parameters) return; // The value of a parameter has changed.
    std::int32_t kind = 0;
    Bstr data;
    // The notification text is the number of the parameter, so "17" fetches the description of
    // parameter 17. Only the active view receives it.
    Check(m_parameters->GetParameterDescription(c_online, ParseNumber<std::int32_t>(text), &kind, data.Out()));
    GetUIController()->UpdateView(GetUIController()->GetActiveViewId(), data);
}

bool CEditModel::OnActionEvent(CActionEvent& event)
{
    if (event.GetActionId() != Close || !GetDtmServices()) return false;
    GetDtmServices()->CloseRequest(Bstr(GetInvokeId()).Get());
    return true;
}

bool CEditModel::OnViewRequestEvent(CViewRequestEvent& event)
{
    if (!m_parameters) return false;
    Bstr layout;
    // Loads the layout only. The values are fetched in OnViewActivatedEvent().
    Check(m_parameters->GetViewLayoutDescription(Bstr(GetProgId()).Get(), c_online, event.GetViewId(), layout.Out()));
    GetUIController()->LoadLayout(layout);
    return true;
}

bool CEditModel::OnViewActivatedEvent(CViewActivatedEvent&)
{
    UpdateActiveView();
    return true;
}

bool CEditModel::OnTextDataSetEvent(CTextDataSetEvent& event)
{
    return event.IsValid() && SetValue(event, event.GetValue());
}
bool CEditModel::OnComboBoxSetEvent(CComboBoxSetEvent& event)
{
    // The value sent is the tag of the choice, not the text the user sees.
    return !event.GetChoice().IsEmpty() && SetValue(event, event.GetChoice().GetTag());
}
bool CEditModel::OnBitEnumSetEvent(CBitEnumSetEvent& event)
{
    return event.IsValid() && SetValue(event, NumberToText(event.GetValue()));
}

bool CEditModel::SetValue(CControlEvent& event, std::u16string_view value)
{
    if (!m_parameters) return false;
    Bstr error;
    Check(m_parameters->SetEngineeringValue(c_online, ParseNumber<std::int32_t>(event.GetTag()), Bstr(value).Get(),
                                            error.Out()));
    // The DTM rejected the value. The event still counts as handled, but the view is not
    // refreshed, so the error text is all that changes here.
    if (!error.View().empty()) {
        event.SetErrorText(error);
        return true;
    }
    // The DTM is told about the new value first. The refresh then fetches the data of the whole
    // view, so other values that changed along with this one are shown too.
    Request(c_parameterWasSet, event.GetTag());
    UpdateActiveView();
    return true;
}

void CEditModel::UpdateActiveView()
{
    const IApplicationView* view = GetUIController()->GetView(GetUIController()->GetActiveViewId());
    if (!view || !m_parameters) return;
    Bstr data;
    // The view's own description of its controls tells the DTM which data to return.
    Check(m_parameters->GetViewData(c_online, Bstr(view->GetControlsXml()).Get(), data.Out()));
    GetUIController()->UpdateView(view->GetViewId(), data);
    // Finds the attribute at any depth. A parameter that occurs twice in the data is requested
    // twice.
    for (const XmlNode& id : LoadXml(data).document.Select(u"//@parameterID"))
        Request(c_readParameter, id.InnerText());
}

// What comes of it the DTM tells later.
void CEditModel::Request(std::int32_t action, std::u16string_view text)
{
    VARIANT_BOOL ignored = VARIANT_FALSE;
    if (m_parameters) m_parameters->ManageEditSession(c_online, action, Bstr(text).Get(), &ignored);
}

std::unique_ptr<CFdtControlBase> CEditModel::CreateControl(const XmlNode& element, IApplicationView& view,
                                                           CUIController& controller)
{
    // Null for all other elements, so this factory replaces only the numeric control.
    if (element.Name() != u"FdtNumericControl") return nullptr;
    using Factory = CFdtControlFactory;
    auto control = std::make_unique<CFdtTextControl>(Factory::ReadControlId(element), view, &controller,
                                                     Factory::IsIconTooltipEnabled(element));
    control->CreateControl();
    control->SetEditStateFixed(!Factory::ReadEnabled(element));
    control->SetLabel(Factory::ReadLabel(element));
    // SetValue() parses the tag as the parameter number, so it must be numeric.
    control->SetTag(Factory::ReadTag(element));
    control->SetUnit(Factory::ReadUnit(element));
    control->SetGroupType(Factory::ReadGroupType(element));
    return control;
}
