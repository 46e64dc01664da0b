/*
 * Holds what the edit models share: the controller, the texts, the references to the DTM, and
 * helpers that use them. Init() supplies these, and Shutdown() drops only the DTM. The helpers
 * that call the DTM check for null first and then do nothing or return a fallback.
 */
#include "ui/framework/EditModelBase.h"

#include "platform/Numbers.h"
#include "platform/Xml.h"
#include "ui/framework/IdentificationArea.h"
#include "ui/framework/UIController.h"
#include "ui/framework/views/ApplicationViewBase.h"

void CEditModelBase::UpdateUI(std::int32_t, std::u16string_view) {}
void CEditModelBase::OnHelp(int, int) {}
void CEditModelBase::OnViewStateChanged(int) {}

void CEditModelBase::Init(CUIController& controller, const CTextProvider& texts, const ComPtr<IDtm>& dtm,
                          std::u16string_view invokeId, std::u16string_view progId)
{
    // The controller and the texts are kept as plain pointers and must outlive this object. The
    // DTM is reference-counted.
    m_controller = &controller;
    m_texts = &texts;
    m_dtm = dtm;
    m_dtmServices = dtm.As<IDTMBaseServices>();
    m_invokeId = invokeId;
    m_progId = progId;
}

void CEditModelBase::Shutdown()
{
    // m_controller and m_texts stay set, so a model can still reach its window afterwards.
    m_dtm = nullptr;
    m_dtmServices = nullptr;
}

bool CEditModelBase::IsEditable() const
{
    // The user level is the controller's, not the one in m_userLevel.
    return m_controller && m_controller->GetUserLevel() != u"observer" && m_controller->IsEditingEnabled();
}

bool CEditModelBase::AddView(int id, std::unique_ptr<CApplicationViewBase> view)
{
    // The view gets its id, texts and controller before it is registered.
    view->SetViewId(id);
    view->SetTextResource(m_texts);
    view->SetUIController(m_controller);
    if (!m_controller->AddView(id, view.get())) return false;
    // Give up ownership only after the controller has accepted the view. On failure, the
    // unique_ptr deletes it.
    view.release();
    return true;
}

Text CEditModelBase::GetTranslatedText(std::u16string_view key) const
{
    Text text = u"##" + Text(key);
    if (!m_dtmServices) return text;
    Bstr translation;
    ThrowIfFailed(m_dtmServices->GetTranslatedText(Bstr(key).Get(), translation.Out()));
    return Text(translation);
}

std::uint32_t CEditModelBase::GetFunctionId() const
try {
    const XmlDocument call = LoadXml(m_functionCall).document;
    call.DeclarePrefixes({{u"func", u"x-schema:DTMFunctionsSchema.xml"}});
    const Text id = call.SelectOne(u"//@func:functionId").InnerText();
    // An id such as "12" gives 12, while "12a" gives 0 because it contains something other than
    // digits.
    return id.find_first_not_of(u"0123456789") == Text::npos ? ParseNumber<std::uint32_t>(id) : 0;
} catch (...) { // m_functionCall is not valid XML or has no function id.
    return 0;
}

Text CEditModelBase::GetDtmProperty(std::u16string_view propertyName) const
{
    Variant value;
    if (m_dtmServices) m_dtmServices->GetItem(Bstr(propertyName).Get(), value.Out());
    // A value that is not a string gives an empty text, as does the untouched variant when there
    // is no DTM.
    return value.Type() == VT_BSTR ? VariantToText(value) : Text();
}

void CEditModelBase::ShowIdentification() const
{
    CIdentificationArea* identification = m_controller ? m_controller->GetIdentificationArea() : nullptr;
    if (!identification) return;
    identification->SetManufacturer(GetDtmProperty(u"Manufacturer"));
    identification->SetDeviceImageFromFile(GetDtmProperty(u"DeviceImagePath"));
    identification->SetCompanyLogoFromFile(GetDtmProperty(u"CompanyLogoPath"));
}

void CEditModelBase::RequestClose() const
{
    // Without an invoke id, the request could not say which window to close.
    if (m_dtmServices && !m_invokeId.empty()) m_dtmServices->CloseRequest(Bstr(m_invokeId).Get());
}
