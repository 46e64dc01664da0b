#include "DeviceModel/parameters/PrimitiveParameter.h"

#include "DeviceModel/methods/IOperations.h"
#include "framework/base/BaseException.h"
#include "framework/base/Logger.h"

CPrimitiveParameter::CPrimitiveParameter(ValueType type, Text name, IVirtualMemory& store, std::uint32_t id,
                                         std::unique_ptr<CValueWrapper> value)
    : CParameterBase(ParameterKind::EPrimitive, std::move(name), store, id),
      m_type(type),
      m_value(std::move(value))
{
}

void CPrimitiveParameter::SetTransmitData(std::span<const std::uint8_t> bytes)
{
    if (m_deviceValue) {
        m_deviceValue->assign(bytes.begin(), bytes.end());
    } else {
        m_value->RefreshData(bytes);
        OnValueRefreshed();
    }
    SetTransmitState(TransmitState::Received);
}

void CPrimitiveParameter::CoverDeviceValue(std::vector<std::uint8_t> value)
{
    if (!m_deviceValue) m_deviceValue = std::move(value);
}

std::vector<std::uint8_t> CPrimitiveParameter::UncoverDeviceValue()
{
    return m_deviceValue ? *std::exchange(m_deviceValue, {}) : GetTransmitData();
}

TransmitState CPrimitiveParameter::GetTransmitState() const
{
    const LockedValues values = GetStore().LockValues();
    return m_transmitState;
}

void CPrimitiveParameter::SetTransmitState(TransmitState state)
{
    const LockedValues values = GetStore().LockValues();
    m_transmitState = state;
}

void CPrimitiveParameter::SetAvailable(bool available)
{
    const LockedValues values = GetStore().LockValues();
    m_available = available;
}

bool CPrimitiveParameter::IsValueAvailable() const
{
    const LockedValues values = GetStore().LockValues();
    return m_available;
}

// The value has changed. Whoever fails to follow is no reason to say that it has not.
template <typename Work>
static void Follow(Work follow)
{
    try {
        follow();
    } catch (...) {
        ReportException({});
    }
}

bool CPrimitiveParameter::OnValueChanged()
{
    NotifyObservers();
    Text ignored;
    Follow([&] { RunUpdater(ignored); });
    return HasObservers();
}

bool CPrimitiveParameter::OnValueRefreshed()
{
    for (const auto& observer : m_observers)
        Follow([&] { observer->ValueRefreshed(); });
    Text ignored;
    Follow([&] { RunUpdater(ignored); });
    return HasObservers();
}

void CPrimitiveParameter::NotifyObservers() const
{
    for (const auto& observer : m_observers)
        Follow([&] { observer->ValueChanged(); });
}

void CPrimitiveParameter::RunUpdater(Text& message)
{
    if (m_updater) m_updater->Update(*this, message);
}

void CPrimitiveParameter::SetPreEditAction(std::uint32_t method, IOperations* host)
{
    m_preEdit = method;
    m_host = host;
}

void CPrimitiveParameter::SetPostEditAction(std::uint32_t method, IOperations* host)
{
    m_postEdit = method;
    m_host = host;
}

bool CPrimitiveParameter::ExecutePreEditAction()
{
    return ExecuteEditAction(m_preEdit, u"CPrimitiveParameter::ExecutePreEditAction");
}

bool CPrimitiveParameter::ExecutePostEditAction()
{
    return ExecuteEditAction(m_postEdit, u"CPrimitiveParameter::ExecutePostEditAction");
}

bool CPrimitiveParameter::ExecuteEditAction(std::uint32_t method, const SourceLocation& location)
{
    if (!m_host || method == 0) return true;
    const std::vector<Text>& userInterfaces = GetStore().GetUserInterfaces();
    try {
        return m_host->ExecuteMethod(method, userInterfaces.empty() ? Text() : userInterfaces.front());
    } catch (...) {
        const CBaseException error = CaughtException(location);
        GetLogger().Log(LogLevel::Error, {}, error.GetLocation(), error.GetErrorText(), error.GetDetailText());
        return false;
    }
}
