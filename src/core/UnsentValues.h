// Keeps track of values that the user has entered but that have not been sent to the device yet. If sending a value
// fails, the parameter goes back to the device's value. Thread-safe.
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

    // Calls `storeValue` to store the value that the user entered, and remembers that it still has to be sent. If
    // `storeValue` returns an error message, the value was rejected, and this function returns the same message.
    Text CreateEntry(std::uint32_t parameter, const std::function<Text()>& storeValue);

    // Each value that the user enters gets a new entry number. Returns the number of the parameter's latest value, or 0
    // if no value is waiting to be sent.
    std::uint32_t GetLatestEntryNumber(std::uint32_t parameter) const;

    // Sends the value that the user entered by calling `sendValue`, which returns true if the device accepts the value.
    // On failure, restores the device's value.
    bool SendEntry(std::uint32_t parameter, std::uint32_t entryNumber, const std::function<bool()>& sendValue);

    // Discards the value with this entry number and restores the device's value. Does nothing if the user has entered a
    // newer value.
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
