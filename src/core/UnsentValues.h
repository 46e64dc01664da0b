// Values that the user has entered, but that have not been sent to the device yet. Thread-safe.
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

    // Stores the user's value by calling `storeValue`. Returns an error message if `storeValue` rejects the value.
    Text CreateEntry(std::uint32_t parameter, const std::function<Text()>& storeValue);

    // Returns the number of the parameter's latest entry, or 0 if no value is waiting to be sent.
    std::uint32_t GetLatestEntryNumber(std::uint32_t parameter) const;

    // Calls `sendValue` to send the value that the user entered. If `sendValue` fails, sets the parameter back to the
    // value that the device has.
    bool SendEntry(std::uint32_t parameter, std::uint32_t entryNumber, const std::function<bool()>& sendValue);

    // Sets the parameter back to the value that the device has, unless the user has entered a newer value.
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
