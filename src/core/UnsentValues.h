// Keeps track of values that the user has entered but the DTM has not yet sent to the device. If sending fails, the
// parameter reverts to the device's value. Thread-safe.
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

    // Calls `storeValue` to set the parameter to the user's value, and creates an entry to remember that this value
    // still has to be sent. If `storeValue` returns an error message, no entry is created and the message is returned.
    Text CreateEntry(std::uint32_t parameter, const std::function<Text()>& storeValue);

    std::uint32_t GetLatestEntryNumber(std::uint32_t parameter) const; // 0 if there is no entry.

    // Removes the entry and calls `sendValue`, which returns true if the device accepts the value. On failure, sets the
    // parameter back to the device's value.
    bool SendEntry(std::uint32_t parameter, std::uint32_t entryNumber, const std::function<bool()>& sendValue);

    // Discards the entry and sets the parameter back to the device's value. Has no effect if the parameter has a newer
    // entry.
    void DiscardEntry(std::uint32_t parameter, std::uint32_t entryNumber);
    void DiscardAllEntries();

private:
    using Bytes = std::vector<std::uint8_t>;

    std::optional<Bytes> RemoveEntry(std::uint32_t parameter, std::uint32_t entryNumber);
    void RestoreDeviceValue(std::uint32_t parameter, const std::optional<Bytes>& deviceValue);
    CPrimitiveParameter& GetParameter(std::uint32_t id) const;

    const IParameters& m_parameters;

    // IParameters::GetLock() guards the members below.
    std::map<std::uint32_t, std::uint32_t> m_latestEntryNumbers; // Parameter id -> sequence number.
    std::uint32_t m_lastEntryNumber = 0;
};
