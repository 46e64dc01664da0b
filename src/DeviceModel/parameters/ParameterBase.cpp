/*
 * Records when the device sent a parameter's value and whether all of it arrived. SetTimestamp()
 * clears the mark for partial values, so MarkValueIncomplete() has to follow it.
 */
#include "DeviceModel/parameters/ParameterBase.h"

#include "DeviceModel/parameters/IVirtualMemory.h"
#include "platform/Clock.h"

CParameterBase::CParameterBase(ParameterKind kind, Text name, IVirtualMemory& store, std::uint32_t id)
    : m_kind(kind),
      m_name(std::move(name)),
      m_store(store),
      m_id(id),
      m_timestamp(Clock::UtcSeconds())
{
}

std::int64_t CParameterBase::GetTimestamp() const
{
    const LockedValues values = m_store.LockValues();
    return m_timestamp;
}

void CParameterBase::SetTimestamp(std::int64_t receiveTime)
{
    const LockedValues values = m_store.LockValues();
    m_timestamp = receiveTime;
    m_isReceived = true;
    m_isPartlyReceived = false;
}

void CParameterBase::MarkValueIncomplete()
{
    const LockedValues values = m_store.LockValues();
    m_isPartlyReceived = true;
}

bool CParameterBase::IsFullyReceived() const
{
    const LockedValues values = m_store.LockValues();
    return m_isReceived && !m_isPartlyReceived;
}

bool CParameterBase::WasReceivedWithin(std::int64_t seconds) const
{
    const LockedValues values = m_store.LockValues();
    const std::int64_t age = Clock::UtcSeconds() - m_timestamp; // Negative if the clock was set back.
    // Tests m_isReceived because m_timestamp starts as the creation time, so a new parameter would
    // otherwise look recently received. The limit is inclusive: an age of 5 passes for 5 seconds.
    return m_isReceived && age >= 0 && age <= seconds;
}
