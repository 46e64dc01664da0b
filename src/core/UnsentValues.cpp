#include "core/UnsentValues.h"

#include "DeviceModel/parameters/IParameters.h"
#include "DeviceModel/parameters/PrimitiveParameter.h"
#include "fdt/DtmNotification.h"
#include "fdt/ParameterStore.h"
#include "platform/Numbers.h"

CPrimitiveParameter& CUnsentValues::GetParameter(std::uint32_t id) const
{
    return m_parameters.GetVirtualMemory(c_onlineStore).GetPrimitiveParameter(id);
}

Text CUnsentValues::CreateEntry(std::uint32_t parameter, const std::function<Text()>& enter)
{
    const std::lock_guard lock(*m_parameters.GetLock());
    const Bytes before = GetParameter(parameter).GetTransmitData();
    Text error = enter();
    if (!error.empty()) return error;
    GetParameter(parameter).SaveDeviceValue(before);
    m_latestEntryNumbers[parameter] = ++m_lastEntryNumber;
    return {};
}

std::uint32_t CUnsentValues::GetLatestEntryNumber(std::uint32_t parameter) const
{
    const std::lock_guard lock(*m_parameters.GetLock());
    const auto entry = m_latestEntryNumbers.find(parameter);
    return entry != m_latestEntryNumbers.end() ? entry->second : 0;
}

// Removes an entry before its value is sent or discarded. From now on, values from the device appear in the store
// again, including the value in the response to the write command.
//
// Returns the current value in the device, or nullopt if there is a newer entry for the parameter.
std::optional<CUnsentValues::Bytes> CUnsentValues::RemoveEntry(std::uint32_t parameter, std::uint32_t entry)
{
    const std::lock_guard lock(*m_parameters.GetLock());
    if (GetLatestEntryNumber(parameter) != entry) return std::nullopt;
    m_latestEntryNumbers.erase(parameter);
    return GetParameter(parameter).TakeSavedDeviceValue();
}

void CUnsentValues::RestoreDeviceValue(std::uint32_t parameter, const std::optional<Bytes>& deviceValue)
{
    if (!deviceValue) return;
    {
        const std::lock_guard lock(*m_parameters.GetLock());
        GetParameter(parameter).SetTransmitData(*deviceValue);
    }
    m_parameters.GetVirtualMemory(c_onlineStore)
        .NotifyUserInterfaces(DtmNotification::ValueReceived, NumberToText(parameter));
}

// If there is a newer entry for the parameter, `send` sends the newer value, because the store already contains it. The
// newer entry stays until its own write request is executed, which sends the value again.
bool CUnsentValues::SendEntry(std::uint32_t parameter, std::uint32_t entry, const std::function<bool()>& send)
{
    const std::optional<Bytes> deviceValue = RemoveEntry(parameter, entry);
    try {
        if (send()) return true;
    } catch (...) {
        RestoreDeviceValue(parameter, deviceValue);
        throw;
    }
    RestoreDeviceValue(parameter, deviceValue);
    return false;
}

void CUnsentValues::DiscardEntry(std::uint32_t parameter, std::uint32_t entry)
{
    RestoreDeviceValue(parameter, RemoveEntry(parameter, entry));
}

void CUnsentValues::DiscardAllEntries()
{
    std::map<std::uint32_t, std::uint32_t> entries;
    {
        const std::lock_guard lock(*m_parameters.GetLock());
        entries = m_latestEntryNumbers;
    }
    for (const auto& [parameter, entry] : entries)
        DiscardEntry(parameter, entry);
}
