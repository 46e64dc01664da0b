#include "DeviceModel/parameters/VirtualMemory.h"

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IDeviceModelLogger.h"
#include "DeviceModel/LanguageError.h"
#include "DeviceModel/parameters/IParameters.h"
#include "DeviceModel/parameters/NumericParameter.h"
#include "fdt/DtmNotification.h"
#include "framework/frame/IUIManager.h"
#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/Numbers.h"

namespace {
// The id that marks a parameter as a local variable of a device method.
constexpr std::uint32_t c_localVariableId = 0xFFFFFFFF;

Text FormatIdMessage(std::u16string_view key, std::uint32_t id) { return Format(GetLanguageText(key), id); }
} // namespace

CVirtualMemory::CVirtualMemory(ICommonServices& services, Text name, bool isOnline)
    : m_services(services),
      m_name(std::move(name)),
      m_isOnline(isOnline)
{
}

CVirtualMemory::~CVirtualMemory() = default;

void CVirtualMemory::AddParameter(std::unique_ptr<CParameterBase> parameter, std::uint32_t id)
{
    std::unique_ptr<CParameterBase>& place = m_parameters[id];
    if (place) {
        const bool isLocal = id == c_localVariableId;
        m_services.GetDeviceModelLogger().Log(
            isLocal ? ModelLogLevel::Warning : ModelLogLevel::Error,
            isLocal ? u"Parameter with unknwon address used. Is this is a local varisble in a method?"
                    : u"Access violation!",
            FormatIdMessage(u"PARAMETER_ID_DUPLICATE", id));
        m_replacedParameters.push_back(std::move(place));
    }
    place = std::move(parameter);
    ++m_addedParameterCount;
}

CParameterBase* CVirtualMemory::GetParameter(std::uint32_t id) const
{
    const auto found = m_parameters.find(id);
    if (found != m_parameters.end()) return found->second.get();
    m_services.GetDeviceModelLogger().Log(ModelLogLevel::Error, u"Access violation!",
                                          FormatIdMessage(u"PARAMETER_ID_NOT_FOUND", id));
    return nullptr;
}

CPrimitiveParameter& CVirtualMemory::GetPrimitiveParameter(std::uint32_t id) const
{
    CParameterBase* const parameter = GetParameter(id);
    if (!parameter) throw std::runtime_error("Parameter is unknown");
    if (auto* const primitive = dynamic_cast<CPrimitiveParameter*>(parameter)) return *primitive;
    m_services.GetDeviceModelLogger().Log(ModelLogLevel::Error, u"Type violation!",
                                          FormatIdMessage(u"PARAMETER_ID_NOT_FOUND", id));
    throw std::runtime_error("Parameter is not of type primitive");
}

CNumericParameter& CVirtualMemory::GetNumericParameter(std::uint32_t id) const
{
    const auto found = m_parameters.find(id);
    if (found != m_parameters.end())
        if (auto* const numeric = dynamic_cast<CNumericParameter*>(found->second.get())) return *numeric;
    throw std::runtime_error("Parameter is not numeric");
}

CParameterBase* CVirtualMemory::GetParameterAt(std::uint32_t index) const
{
    if (index >= m_addedParameterCount) ThrowLocalizedError(u"INVALID_INDEX");
    const auto found = m_parameters.find(index);
    return found == m_parameters.end() ? nullptr : found->second.get();
}

template <typename Condition>
std::vector<std::uint32_t> CVirtualMemory::CollectParameterIds(Condition condition) const
{
    std::vector<std::uint32_t> ids;
    for (const auto& [id, parameter] : m_parameters) {
        const auto* const primitive = dynamic_cast<const CPrimitiveParameter*>(parameter.get());
        if (primitive && condition(id, *primitive)) ids.push_back(id);
    }
    return ids;
}

std::vector<std::uint32_t> CVirtualMemory::CollectDifferingParameters(const IVirtualMemory& other) const
{
    return CollectParameterIds([&other](std::uint32_t id, const CPrimitiveParameter& parameter) {
        return !other.GetPrimitiveParameter(id).GetValueWrapper().IsEqual(parameter.GetValueWrapper());
    });
}

std::vector<std::uint32_t> CVirtualMemory::CollectModifiedParameters() const
{
    return CollectParameterIds([](std::uint32_t, const CPrimitiveParameter& parameter) {
        return !parameter.GetValueWrapper().IsEqualToBeforeImage();
    });
}

std::vector<std::uint32_t> CVirtualMemory::CollectParametersWithObservers() const
{
    return CollectParameterIds(
        [](std::uint32_t, const CPrimitiveParameter& parameter) { return parameter.HasObservers(); });
}

std::vector<std::uint32_t> CVirtualMemory::CollectReadableParameters() const
{
    return CollectParameterIds([](std::uint32_t, const CPrimitiveParameter& parameter) {
        const ParameterAccess handling = parameter.GetHandling();
        return handling == ParameterAccess::Read || handling == ParameterAccess::ReadAndWrite;
    });
}

CBinaryBuffer CVirtualMemory::GetBuffer(bool useBeforeImage) const
{
    const std::lock_guard lock(m_mutex);
    return useBeforeImage && m_beforeImage ? *m_beforeImage : m_valueBuffer;
}

void CVirtualMemory::SetBuffer(const CBinaryBuffer& values)
{
    const std::lock_guard lock(m_mutex);
    // Copy only the bytes. Assigning `values` itself would also replace the byte order of m_valueBuffer.
    m_valueBuffer.Assign({values.GetData(), values.GetSize()});
}

LockedValues CVirtualMemory::LockValues()
{
    std::unique_lock lock(m_mutex);
    return {std::move(lock), m_valueBuffer, m_beforeImage ? *m_beforeImage : m_valueBuffer};
}

void CVirtualMemory::WriteParameterData(std::uint32_t id, std::span<const std::uint8_t> bytes)
{
    CPrimitiveParameter& parameter = GetPrimitiveParameter(id);
    parameter.SetTransmitData(bytes);
    parameter.SetTimestamp(Clock::UtcSeconds());
    NotifyUserInterfaces(DtmNotification::ValueReceived, NumberToText(id));
}

void CVirtualMemory::OnParameterChanged(std::uint32_t id)
{
    auto* const parameter = dynamic_cast<CPrimitiveParameter*>(GetParameter(id));
    if (parameter && parameter->OnValueChanged())
        NotifyUserInterfaces(DtmNotification::ObservedValueChanged, NumberToText(id));
}

void CVirtualMemory::NotifyAllObservers()
{
    for (const auto& [id, parameter] : m_parameters)
        if (const auto* const primitive = dynamic_cast<const CPrimitiveParameter*>(parameter.get()))
            primitive->NotifyObservers();
}

void CVirtualMemory::NotifyUserInterfaces(std::int32_t notificationCode, std::u16string_view notificationText) const
{
    if (!m_uiManager) return;
    for (const Text& progId : m_userInterfaceProgIds)
        m_uiManager->NotifyControl(progId, notificationCode, notificationText);
}

std::recursive_mutex* CVirtualMemory::GetLock() const { return m_registry ? m_registry->GetLock() : nullptr; }

void CVirtualMemory::CreateBeforeImage()
{
    const std::lock_guard lock(m_mutex);
    m_beforeImage = m_valueBuffer;
}

bool CVirtualMemory::RefreshBeforeImage()
{
    const std::lock_guard lock(m_mutex);
    if (!m_beforeImage) return false;
    m_beforeImage = m_valueBuffer;
    return true;
}

bool CVirtualMemory::ApplyBeforeImage()
{
    const std::lock_guard lock(m_mutex);
    if (!m_beforeImage) return false;
    const bool differs = *m_beforeImage != m_valueBuffer;
    if (differs) m_wasBeforeImageApplied = true;
    m_valueBuffer = *m_beforeImage;
    return differs;
}

bool CVirtualMemory::ApplyParameter(std::uint32_t id)
{
    const CValueWrapper& value = GetPrimitiveParameter(id).GetValueWrapper();
    const LockedValues values = LockValues();
    const bool differs = value.ApplyWorkingCopy(values);
    if (differs) m_wasBeforeImageApplied = true;
    return differs;
}

bool CVirtualMemory::DiffersFromBeforeImage() const
{
    const std::lock_guard lock(m_mutex);
    return m_beforeImage && *m_beforeImage != m_valueBuffer;
}

void CVirtualMemory::CopyBufferTo(CBinaryBuffer& target) const { target = GetBuffer(true); }

void CVirtualMemory::CopyBufferFrom(const CBinaryBuffer& source)
{
    LockValues().workingCopy.Assign({source.GetData(), source.GetSize()});
}

bool CVirtualMemory::WasBeforeImageApplied() const
{
    const std::lock_guard lock(m_mutex);
    return m_wasBeforeImageApplied;
}

void CVirtualMemory::ResetBeforeImageApplied()
{
    const std::lock_guard lock(m_mutex);
    m_wasBeforeImageApplied = false;
}
