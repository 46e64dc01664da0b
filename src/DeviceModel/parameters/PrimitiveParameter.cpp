#include "DeviceModel/parameters/PrimitiveParameter.h"

#include "DeviceModel/methods/IOperations.h"
#include "framework/base/BaseException.h"
#include "framework/base/Logger.h"

CPrimitiveParameter::CPrimitiveParameter(ValueType type, Text name, IVirtualMemory& store, std::uint32_t id,
                                         std::unique_ptr<CValueWrapper> value)
    : CParameterBase(ParameterKind::EPrimitive, std::move(name), store, id),
      m_type(type),
      m_valueWrapper(std::move(value))
{
}

void CPrimitiveParameter::SetTransmitData(std::span<const std::uint8_t> bytes)
{
    if (m_savedDeviceValue) {
        // Do not overwrite the user's new value, which still has to be sent.
        m_savedDeviceValue->assign(bytes.begin(), bytes.end());
    } else {
        m_valueWrapper->SetDataIfChanged(bytes);
        OnValueRefreshed();
    }
    SetValueSource(ValueSource::Device);
}

void CPrimitiveParameter::SaveDeviceValue(std::vector<std::uint8_t> value)
{
    if (!m_savedDeviceValue) m_savedDeviceValue = std::move(value);
}

std::vector<std::uint8_t> CPrimitiveParameter::TakeSavedDeviceValue()
{
    return m_savedDeviceValue ? *std::exchange(m_savedDeviceValue, {}) : GetTransmitData();
}

ValueSource CPrimitiveParameter::GetTransmitState() const
{
    const LockedValues values = GetStore().LockValues();
    return m_valueSource;
}

void CPrimitiveParameter::SetValueSource(ValueSource source)
{
    const LockedValues values = GetStore().LockValues();
    m_valueSource = source;
}

void CPrimitiveParameter::SetAvailable(bool available)
{
    const LockedValues values = GetStore().LockValues();
    m_isValueAvailable = available;
}

bool CPrimitiveParameter::IsValueAvailable() const
{
    const LockedValues values = GetStore().LockValues();
    return m_isValueAvailable;
}

// Runs code that reacts to a new parameter value. Logs exceptions instead of throwing them, because the value has
// already been set.
template <typename Work>
static void RunAndLogExceptions(Work work)
{
    try {
        work();
    } catch (...) {
        LogException({});
    }
}

bool CPrimitiveParameter::OnValueChanged()
{
    NotifyObservers();
    Text ignored;
    RunAndLogExceptions([&] { RunUpdater(ignored); });
    return HasObservers();
}

bool CPrimitiveParameter::OnValueRefreshed()
{
    for (const auto& observer : m_observers)
        RunAndLogExceptions([&] { observer->ValueRefreshed(); });
    Text ignored;
    RunAndLogExceptions([&] { RunUpdater(ignored); });
    return HasObservers();
}

void CPrimitiveParameter::NotifyObservers() const
{
    for (const auto& observer : m_observers)
        RunAndLogExceptions([&] { observer->ValueChanged(); });
}

void CPrimitiveParameter::RunUpdater(Text& message)
{
    if (m_updater) m_updater->Update(*this, message);
}

void CPrimitiveParameter::SetPreEditAction(std::uint32_t methodId, IOperations* operations)
{
    m_preEditMethod = methodId;
    m_operations = operations;
}

void CPrimitiveParameter::SetPostEditAction(std::uint32_t methodId, IOperations* operations)
{
    m_postEditMethod = methodId;
    m_operations = operations;
}

bool CPrimitiveParameter::ExecutePreEditAction()
{
    return ExecuteEditAction(m_preEditMethod, u"CPrimitiveParameter::ExecutePreEditAction");
}

bool CPrimitiveParameter::ExecutePostEditAction()
{
    return ExecuteEditAction(m_postEditMethod, u"CPrimitiveParameter::ExecutePostEditAction");
}

bool CPrimitiveParameter::ExecuteEditAction(std::uint32_t methodId, const SourceLocation& location)
{
    if (!m_operations || methodId == 0) return true;
    const std::vector<Text>& userInterfaces = GetStore().GetUserInterfaces();
    try {
        return m_operations->ExecuteMethod(methodId, userInterfaces.empty() ? Text() : userInterfaces.front());
    } catch (...) {
        const CBaseException error = GetCaughtException(location);
        GetLogger().Log(LogLevel::Error, {}, error.GetLocation(), error.GetErrorText(), error.GetDetailText());
        return false;
    }
}
