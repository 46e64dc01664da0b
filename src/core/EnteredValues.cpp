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
    const Bytes before = GetParameter(parameter).GetTransmitData();
    Text error = enter();
    if (!error.empty()) return error;
    GetParameter(parameter).CoverDeviceValue(before);
    m_entries[parameter] = ++m_count;
    return {};
}

std::uint32_t CEnteredValues::GetLast(std::uint32_t parameter) const
{
    const std::lock_guard lock(*m_parameters.GetLock());
    const auto entry = m_entries.find(parameter);
    return entry != m_entries.end() ? entry->second : 0;
}

// What the device sends from now on counts, and its answer to the write, too. Answers what it has had so far; nothing
// if there is a newer entry.
std::optional<CEnteredValues::Bytes> CEnteredValues::Uncover(std::uint32_t parameter, std::uint32_t entry)
{
    const std::lock_guard lock(*m_parameters.GetLock());
    if (GetLast(parameter) != entry) return std::nullopt;
    m_entries.erase(parameter);
    return GetParameter(parameter).UncoverDeviceValue();
}

void CEnteredValues::PutBack(std::uint32_t parameter, const std::optional<Bytes>& ofDevice)
{
    if (!ofDevice) return;
    {
        const std::lock_guard lock(*m_parameters.GetLock());
        GetParameter(parameter).SetTransmitData(*ofDevice);
    }
    m_parameters.GetVirtualMemory(c_onlineStore)
        .NotifyUserInterfaces(DtmNotification::ValueReceived, NumberToText(parameter));
}

// A newer entry goes along. It has a write of its own, which follows.
bool CEnteredValues::Send(std::uint32_t parameter, std::uint32_t entry, const std::function<bool()>& send)
{
    const std::optional<Bytes> ofDevice = Uncover(parameter, entry);
    try {
        if (send()) return true;
    } catch (...) {
        PutBack(parameter, ofDevice);
        throw;
    }
    PutBack(parameter, ofDevice);
    return false;
}

void CEnteredValues::Withdraw(std::uint32_t parameter, std::uint32_t entry)
{
    PutBack(parameter, Uncover(parameter, entry));
}

void CEnteredValues::WithdrawAll()
{
    std::map<std::uint32_t, std::uint32_t> entries;
    {
        const std::lock_guard lock(*m_parameters.GetLock());
        entries = m_entries;
    }
    for (const auto& [parameter, entry] : entries)
        Withdraw(parameter, entry);
}
