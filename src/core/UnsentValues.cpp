#include "core/UnsentValues.h"

#include "DeviceModel/parameters/IParameters.h"
#include "DeviceModel/parameters/PrimitiveParameter.h"
#include "fdt/DtmNotification.h"
#include "fdt/ParameterStore.h"
#include "platform/Numbers.h"

CPrimitiveParameter& CUnsentValues::GetParameter(std::uint32_t id) const
{
    return m_parameters.GetVirtualMemory(c_onlineStoreId).GetPrimitiveParameter(id);
}

Text CUnsentValues::CreateEntry(std::uint32_t parameter, const std::function<Text()>& storeValue)
{
    const std::lock_guard lock(*m_parameters.GetLock());
    const Bytes before = GetParameter(parameter).GetTransmitData();
    Text error = storeValue();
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

// Removes the parameter's entry from the list of unsent values, and returns the last known value from the device. If
// the user has changed the value again since `entryNumber` was assigned, removes nothing and returns nullopt.
std::optional<CUnsentValues::Bytes> CUnsentValues::RemoveEntry(std::uint32_t parameter, std::uint32_t entryNumber)
{
    const std::lock_guard lock(*m_parameters.GetLock());
    if (GetLatestEntryNumber(parameter) != entryNumber) return std::nullopt;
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
    m_parameters.GetVirtualMemory(c_onlineStoreId)
        .NotifyUserInterfaces(DtmNotification::ValueReceived, NumberToText(parameter));
}

// Always sends the parameter's latest value, even if this entry was created for an older value. In that case, the
// latest value has an entry of its own, so it may be sent twice, which is harmless.
bool CUnsentValues::SendEntry(std::uint32_t parameter, std::uint32_t entryNumber,
                              const std::function<bool()>& sendValue)
{
    // Take the value off the list of unsent values before sending it. While it is on the list, the user interface shows
    // what the user entered, not the value that the device returns.
    const std::optional<Bytes> deviceValue = RemoveEntry(parameter, entryNumber);
    try {
        if (sendValue()) return true;
    } catch (...) {
        RestoreDeviceValue(parameter, deviceValue);
        throw;
    }
    RestoreDeviceValue(parameter, deviceValue);
    return false;
}

void CUnsentValues::DiscardEntry(std::uint32_t parameter, std::uint32_t entryNumber)
{
    RestoreDeviceValue(parameter, RemoveEntry(parameter, entryNumber));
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
