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

// What the store has came from the device, unless the user has entered it.
void CEnteredValues::NoteStored(Entry& entry, const Bytes& stored)
{
    if (stored != entry.last && stored != entry.sent) entry.ofDevice = stored;
}

Text CEnteredValues::Enter(std::uint32_t parameter, const std::function<Text()>& enter)
{
    const std::lock_guard lock(*m_parameters.GetLock());
    const CValueWrapper& value = GetParameter(parameter).GetValueWrapper();
    const Bytes before = value.GetData();
    Text error = enter();
    if (!error.empty()) return error;
    Entry& entry = m_entries[parameter];
    NoteStored(entry, before);
    entry.last = value.GetData();
    return {};
}

CEnteredValues::Bytes CEnteredValues::GetLast(std::uint32_t parameter) const
{
    const std::lock_guard lock(*m_parameters.GetLock());
    const auto entry = m_entries.find(parameter);
    return entry != m_entries.end() ? entry->second.last : GetParameter(parameter).GetTransmitData();
}

// Its entry may be gone: with that of an older write which had the same value and was refused.
void CEnteredValues::PutIntoStore(std::uint32_t parameter, const Bytes& value)
{
    const std::lock_guard lock(*m_parameters.GetLock());
    CValueWrapper& stored = GetParameter(parameter).GetValueWrapper();
    const Bytes before = stored.GetData();
    Entry& entry = m_entries.try_emplace(parameter, Entry{.last = value, .ofDevice = before}).first->second;
    NoteStored(entry, before);
    entry.sent = value;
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
