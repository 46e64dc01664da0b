// Keeps track of parameter values that the user has entered but that have not been sent to the device yet. Such a value
// is called an entry. Each entry has a sequence number.
//
// Users see the values in the online store. Until an entry is sent, the store contains the entered value. If the device
// sends a different value in the meantime, that value is kept separately, and appears only if the entry is discarded.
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

    // Calls `enter` and creates an entry if it succeeds. `enter` must store the value in the parameter, and return an
    // error text or an empty string. This text is also the result of this function.
    Text CreateEntry(std::uint32_t parameter, const std::function<Text()>& enter);

    std::uint32_t GetLatestEntryNumber(std::uint32_t parameter) const; // 0 if there is no entry.

    // Calls `send`, which must send the parameter to the device and return true if the device has accepted the value.
    // If `send` returns false or throws an exception, the entry is discarded. Returns the result of `send`.
    bool SendEntry(std::uint32_t parameter, std::uint32_t entry, const std::function<bool()>& send);

    // Discards the entry and restores the value that the device has. Has no effect if there is a newer entry for the
    // same parameter.
    void DiscardEntry(std::uint32_t parameter, std::uint32_t entry);
    void DiscardAllEntries();

private:
    using Bytes = std::vector<std::uint8_t>;

    std::optional<Bytes> RemoveEntry(std::uint32_t parameter, std::uint32_t entry);
    void RestoreDeviceValue(std::uint32_t parameter, const std::optional<Bytes>& deviceValue);
    CPrimitiveParameter& GetParameter(std::uint32_t id) const;

    const IParameters& m_parameters;

    // IParameters::GetLock() guards the members below.
    std::map<std::uint32_t, std::uint32_t> m_latestEntryNumbers; // Parameter id -> sequence number.
    std::uint32_t m_lastEntryNumber = 0;
};
