#include "DeviceModel/descriptions/UIServiceBase.h"

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IDeviceModelLogger.h"
#include "DeviceModel/dataset/AuditTrailEvent.h"
#include "DeviceModel/dataset/IAuditService.h"
#include "DeviceModel/descriptions/ParameterDescriptionBuilder.h"
#include "DeviceModel/parameters/IParameters.h"
#include "DeviceModel/parameters/IVirtualMemory.h"
#include "DeviceModel/parameters/PrimitiveParameter.h"
#include "framework/base/BaseException.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/XMLLoader.h"
#include "platform/Format.h"
#include "platform/Numbers.h"

CUIServiceBase::CUIServiceBase(IParameters& parameters, ICommonServices& services, IAuditService& audit,
                               const IOperations* operations)
    : m_parameters(parameters),
      m_services(services),
      m_methodRunner(operations),
      m_audit(audit),
      m_descriptionBuilder(std::make_unique<CParameterDescriptionBuilder>()),
      m_viewBuilder(m_descriptionBuilder.get(), operations)
{
}

Text CUIServiceBase::GetViewData(std::uint32_t storeId, std::u16string_view controlListXml)
{
    return m_viewBuilder.GetViewData(m_parameters.GetVirtualMemory(storeId), controlListXml);
}

Text CUIServiceBase::GetViewData(const CUserInfo& user, std::u16string_view progId, std::uint32_t storeId,
                                 std::uint32_t viewId)
{
    const Text layout = GetViewLayoutDescription(user, progId, storeId, viewId);
    return m_viewBuilder.GetViewData(m_parameters.GetVirtualMemory(storeId), layout, viewId);
}

Text CUIServiceBase::GetParameterDescription(std::uint32_t storeId, std::uint32_t parameterId,
                                             ParameterControlType& type)
{
    auto* descriptions = dynamic_cast<ICustomParameterDescriptionBuilder*>(m_descriptionBuilder.get());
    if (!descriptions) {
        LogError(u"Error in CUIServiceBase::GetParameterDescription - there is no custom parameter description builder "
                 u"available");
        type = ParameterControlType::NoValue;
        return u"<ControlData />";
    }
    return descriptions->GetParameterDescription(m_parameters.GetVirtualMemory(storeId), parameterId, type);
}

Text CUIServiceBase::GetParameterDescription(std::uint32_t storeId, std::uint32_t parameterId)
{
    if (!m_descriptionBuilder) {
        LogError(u"Error in CUIServiceBase::GetParameterDescription - there is no parameter description builder "
                 u"available");
        return u"<ControlData />";
    }
    return m_descriptionBuilder->GetParameterDescription(m_parameters.GetVirtualMemory(storeId), parameterId, true);
}

Text CUIServiceBase::SetEngineeringValue(std::uint32_t storeId, std::uint32_t parameterId, std::u16string_view value)
{
    Text error;
    try {
        return StoreEnteredValue(storeId, parameterId, value);
    } catch (const std::invalid_argument&) {
        error = GetLanguageText(u"UISERVICE_NONEXISTENT_VIEW");
    } catch (...) {
        error = GetLanguageText(u"UISERVICE_UNKNOWN_ERROR");
    }
    LogError(u"An entered value could not be stored.", error);
    return error;
}

Text CUIServiceBase::StoreEnteredValue(std::uint32_t storeId, std::uint32_t parameterId, std::u16string_view value)
{
    // Keep the lock until the value and its audit trail event have both been stored.
    const std::lock_guard lock(*m_parameters.GetLock());
    CParameterBase* parameter = m_parameters.GetVirtualMemory(storeId).GetParameter(parameterId);
    if (!parameter) {
        const Text error = GetLanguageText(u"UISERVICE_NONEXISTENT_PARAM");
        LogError(error, Format(u"ParameterID: %d", parameterId));
        return error;
    }

    const auto* const primitive = dynamic_cast<const CPrimitiveParameter*>(parameter);
    if (primitive && !primitive->CanBeEdited()) return GetLanguageText(u"UISERVICE_UNKNOWN_FAIL");

    const Text oldValue = parameter->GetEngineeringValue();
    Text error;
    if (!parameter->SetFromEngineeringValue(value, error))
        return error.empty() ? GetLanguageText(u"UISERVICE_UNKNOWN_FAIL") : error;
    // Parameters that cannot be written to the device do not need an audit trail event.
    if (primitive && !primitive->CanBeWritten()) return {};

    CAuditTrailEvent event;
    event.InitVariableEvent(parameter->GetName(), oldValue, parameter->GetEngineeringValue());
    m_audit.CacheEvent(event.GetXML(), storeId, parameterId);
    return {};
}

void CUIServiceBase::SetParameterDescriptionBuilder(std::unique_ptr<IParameterDescriptionBuilder> builder)
{
    m_viewBuilder.SetParameterDescriptionBuilder(builder.get());
    m_descriptionBuilder = std::move(builder);
}

void CUIServiceBase::ExecutePreEditActions(std::uint32_t storeId, std::u16string_view layoutXml, std::uint32_t viewId)
{
    try {
        const XmlDocument document = GetXMLLoader().LoadFromString(layoutXml, false);
        for (const XmlNode& tag : document.Select(
                 u"//UILayoutDescription/ApplicationArea/GenericView[@viewId={}]//@tag", {NumberToText(viewId)}))
            ExecutePreEditAction(storeId, tag.InnerText());
    } catch (...) {
        LogException({});
    }
}

void CUIServiceBase::ExecutePreEditActions(std::uint32_t storeId, std::u16string_view controlListXml)
{
    try {
        const XmlDocument list = GetXMLLoader().LoadFromString(controlListXml, true);
        for (const XmlNode& tag : list.Select(u"/ListOfControls/Control/@tag"))
            ExecutePreEditAction(storeId, tag.InnerText());
    } catch (...) {
        LogException({});
    }
}

void CUIServiceBase::ExecutePreEditAction(std::uint32_t storeId, std::u16string_view tag)
{
    const std::optional<std::uint32_t> id = ParseParameterId(tag);
    IVirtualMemory& memory = m_parameters.GetVirtualMemory(storeId);
    // Skip controls without a parameter, such as the buttons of device methods.
    if (!id || !memory.HasParameter(*id)) return;
    if (auto* parameter = dynamic_cast<CPrimitiveParameter*>(memory.GetParameter(*id)))
        parameter->ExecutePreEditAction();
}

void CUIServiceBase::ExecutePostEditAction(std::uint32_t storeId, std::uint32_t parameterId)
{
    if (auto* parameter =
            dynamic_cast<CPrimitiveParameter*>(m_parameters.GetVirtualMemory(storeId).GetParameter(parameterId)))
        parameter->ExecutePostEditAction();
}

void CUIServiceBase::SetMaxValueAge(std::uint32_t seconds)
{
    if (m_descriptionBuilder) m_descriptionBuilder->SetMaxValueAge(seconds);
}

void CUIServiceBase::LogError(std::u16string_view message, std::u16string_view detail) const
{
    m_services.GetDeviceModelLogger().Log(ModelLogLevel::Error, message, detail);
}
