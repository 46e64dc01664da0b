// Keeps an entry for each value that the user has entered but that has not been sent to the device yet. Thread-safe.
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <vector>

class CPrimitiveParameter;
class IParameters;

class CUnsentValues
{
public:
    explicit CUnsentValues(const IParameters& parameters) : m_parameters(parameters) {}

    // Calls `storeValue` to store the value that the user entered, and creates an entry for sending the value later. If
    // `storeValue` rejects the value, only returns an error message.
    Text CreateEntry(std::uint32_t parameter, const std::function<Text()>& storeValue);

    // Returns the entry number of the user's value that is waiting to be sent, or 0 if there is no such value.
    std::uint32_t GetLatestEntryNumber(std::uint32_t parameter) const;

    // Calls `sendValue` to send the value that the user entered. If `sendValue` fails, restores the device's value.
    bool SendEntry(std::uint32_t parameter, std::uint32_t entryNumber, const std::function<bool()>& sendValue);

    // Restores the device's value, unless the user has changed the parameter again since this entry was created.
    void DiscardEntry(std::uint32_t parameter, std::uint32_t entryNumber);
    void DiscardAllEntries();

private:
    using Bytes = std::vector<std::uint8_t>;

    std::optional<Bytes> RemoveEntry(std::uint32_t parameter, std::uint32_t entryNumber);
    void RestoreDeviceValue(std::uint32_t parameter, const std::optional<Bytes>& deviceValue);
    CPrimitiveParameter& GetParameter(std::uint32_t id) const;

    const IParameters& m_parameters;

    // Lock IParameters::GetLock() before using the members below.
    std::map<std::uint32_t, std::uint32_t> m_latestEntryNumbers; // The key is the parameter id.
    std::uint32_t m_lastEntryNumber = 0;
};
