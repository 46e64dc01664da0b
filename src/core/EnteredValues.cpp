#include "core/EnteredValues.h"

#include "DeviceModel/parameters/IParameters.h"
#include "DeviceModel/parameters/PrimitiveParameter.h"
#include "fdt/DtmNotification.h"
#include "fdt/ParameterStore.h"
#include "platform/Numbers.h"

CPrimitiveParameter& CEnteredValues::GetParameter(std::uint32_t id) const
{
    return m_parameters.GetVirtualMemory(c_onlineStore).GetPrimitiveParameter(id);
}

Text CEnteredValues::Enter(std::uint32_t parameter, const std::function<Text()>& enter)
{
    const std::lock_guard lock(*m_parameters.GetLock());
    const CValueWrapper& value = GetParameter(parameter).GetValueWrapper();
    const Bytes before = value.GetData();
    Text error = enter();
    if (!error.empty()) return error;
    Entry& entry = m_entries[parameter];
    if (before != entry.last) entry.ofDevice = before;
    entry.last = value.GetData();
    return {};
}

CEnteredValues::Bytes CEnteredValues::GetLast(std::uint32_t parameter) const
{
    const std::lock_guard lock(*m_parameters.GetLock());
    const auto entry = m_entries.find(parameter);
    return entry != m_entries.end() ? entry->second.last : GetParameter(parameter).GetTransmitData();
}

// What the store has may have come from the device since the user entered the value.
void CEnteredValues::PutIntoStore(std::uint32_t parameter, const Bytes& value)
{
    const std::lock_guard lock(*m_parameters.GetLock());
    CValueWrapper& stored = GetParameter(parameter).GetValueWrapper();
    const Bytes before = stored.GetData();
    const auto entry = m_entries.find(parameter);
    if (entry != m_entries.end() && before != value && before != entry->second.last) entry->second.ofDevice = before;
    stored.SetData(value);
}

void CEnteredValues::Accept(std::uint32_t parameter, const Bytes& value)
{
    const std::lock_guard lock(*m_parameters.GetLock());
    const auto entry = m_entries.find(parameter);
    if (entry == m_entries.end()) return;
    entry->second.ofDevice = value;
    if (entry->second.last == value) m_entries.erase(entry);
}

void CEnteredValues::Withdraw(std::uint32_t parameter, const Bytes& value)
{
    {
        const std::lock_guard lock(*m_parameters.GetLock());
        const auto entry = m_entries.find(parameter);
        if (entry == m_entries.end()) return;
        CValueWrapper& stored = GetParameter(parameter).GetValueWrapper();
        if (stored.GetData() == value) stored.SetData(entry->second.ofDevice);
        if (entry->second.last == value) m_entries.erase(entry);
    }
    m_parameters.GetVirtualMemory(c_onlineStore)
        .NotifyUserInterfaces(DtmNotification::ValueReceived, NumberToText(parameter));
}

void CEnteredValues::WithdrawAll()
{
    std::map<std::uint32_t, Entry> entries;
    {
        const std::lock_guard lock(*m_parameters.GetLock());
        entries = m_entries;
    }
    for (const auto& [parameter, entry] : entries)
        Withdraw(parameter, entry.last);
}
