// Keeps track of parameter values that the user has entered but that have not been sent to the device yet. Each of
// these values is called an entry and has a sequence number.
//
// While a parameter has an entry, the online store shows the user's value. Values that the device sends for this
// parameter are saved separately, and the last one is restored if the entry is discarded.
//
// A user can enter a new value before the previous one has been sent. Sending or discarding the older entry does not
// affect the newer one.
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

class CUnsentValues
{
public:
    explicit CUnsentValues(const IParameters& parameters) : m_parameters(parameters) {}

    // Calls `storeValue` to store the user's value in the parameter, and creates an entry for this value. If
    // `storeValue` returns an error message, creates no entry and returns the message.
    Text CreateEntry(std::uint32_t parameter, const std::function<Text()>& storeValue);

    std::uint32_t GetLatestEntryNumber(std::uint32_t parameter) const; // 0 if there is no entry.

    // Removes the entry and calls `sendValue`, which must send the value to the device. Returns the result of
    // `sendValue`: true if the device accepts the value. If `sendValue` returns false or throws, restores the device's
    // value.
    bool SendEntry(std::uint32_t parameter, std::uint32_t entryNumber, const std::function<bool()>& sendValue);

    // Discards the entry and restores the device's value. Has no effect if the parameter has a newer entry.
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
