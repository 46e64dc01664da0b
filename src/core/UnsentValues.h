// Keeps track of the values that the user has entered but that have not been sent to the device yet. Thread-safe.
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

    // Calls `storeValue` to store the value that the user entered, and marks the value as unsent. If `storeValue`
    // rejects the value, returns the error message.
    Text CreateEntry(std::uint32_t parameter, const std::function<Text()>& storeValue);

    // Returns a number that identifies the latest unsent value of `parameter`, or 0 if there is no unsent value.
    std::uint32_t GetLatestEntryNumber(std::uint32_t parameter) const;

    // Calls `sendValue` to send the user's value to the device. If that fails, discards the value in the same way as
    // DiscardEntry().
    bool SendEntry(std::uint32_t parameter, std::uint32_t entryNumber, const std::function<bool()>& sendValue);

    // Replaces the user's value with the value that the device last reported. Does nothing if the user has already
    // entered a newer value.
    void DiscardEntry(std::uint32_t parameter, std::uint32_t entryNumber);
    void DiscardAllEntries();

private:
    using Bytes = std::vector<std::uint8_t>;

    std::optional<Bytes> RemoveEntry(std::uint32_t parameter, std::uint32_t entryNumber);
    void RestoreDeviceValue(std::uint32_t parameter, const std::optional<Bytes>& deviceValue);
    CPrimitiveParameter& GetParameter(std::uint32_t id) const;

    const IParameters& m_parameters;

    // Each unsent value has an entry number. Lock IParameters::GetLock() before using the members below.
    std::map<std::uint32_t, std::uint32_t> m_latestEntryNumbers; // The key is the parameter id.
    std::uint32_t m_lastEntryNumber = 0;
};
