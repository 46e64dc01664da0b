// Keeps track of the values in the online store that the user has entered but that have not been sent to the device
// yet. Each value is an entry with a sequence number.
//
// The store contains the entered value. If the device sends another value in the meantime, that value appears in the
// store only if the entry is discarded. Sending or discarding an older entry of a parameter does not affect a newer
// entry.
//
// Thread-safe.
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <vector>

class CPrimitiveParameter;
class IParameters;

class CEnteredValues
{
public:
    explicit CEnteredValues(const IParameters& parameters) : m_parameters(parameters) {}

    // Calls `enter`, which must change the parameter and return an error text, or an empty text on success. Returns the
    // same text.
    Text EnterValue(std::uint32_t parameter, const std::function<Text()>& enter);

    std::uint32_t GetLastEntry(std::uint32_t parameter) const; // Returns 0 if the parameter has no entry.

    // Calls `send`, which must write the parameter to the device and return whether the device has accepted the value.
    // Returns the same result. If `send` returns false or throws, the entry is discarded.
    bool SendEntry(std::uint32_t parameter, std::uint32_t entry, const std::function<bool()>& send);

    // Discards the entry, so that the store shows the device's value again. Has no effect if the parameter has a newer
    // entry.
    void DiscardEntry(std::uint32_t parameter, std::uint32_t entry);
    void DiscardAllEntries();

private:
    using Bytes = std::vector<std::uint8_t>;

    std::optional<Bytes> RemoveEntry(std::uint32_t parameter, std::uint32_t entry);
    void RestoreDeviceValue(std::uint32_t parameter, const std::optional<Bytes>& deviceValue);
    CPrimitiveParameter& GetParameter(std::uint32_t id) const;

    const IParameters& m_parameters;

    // The lock from IParameters::GetLock() guards the members below.
    std::map<std::uint32_t, std::uint32_t> m_lastEntries; // Parameter id -> sequence number of the latest entry.
    std::uint32_t m_lastEntryNumber = 0;
};
