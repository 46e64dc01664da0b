// The values that the user has entered into the online store, until the device has taken them. The store shows them
// meanwhile. A value that is withdrawn makes room for what the device has, and the user interfaces hear of it. Any
// thread.
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <functional>
#include <map>
#include <vector>

class CPrimitiveParameter;
class IParameters;

class CEnteredValues
{
public:
    using Bytes = std::vector<std::uint8_t>;

    explicit CEnteredValues(const IParameters& parameters) : m_parameters(parameters) {}

    // Lets `enter` change the parameter. It answers why it did not, or nothing.
    Text Enter(std::uint32_t parameter, const std::function<Text()>& enter);

    Bytes GetLast(std::uint32_t parameter) const; // Without one it is what the store has.

    // The steps of a value on its way to the device. A newer one, which the user has entered meanwhile, is not touched.
    void PutIntoStore(std::uint32_t parameter, const Bytes& value);
    void Accept(std::uint32_t parameter, const Bytes& value);
    void Withdraw(std::uint32_t parameter, const Bytes& value);

    void WithdrawAll();

private:
    struct Entry
    {
        Bytes last;
        Bytes sent = {}; // Or about to be. An older one, if the user has gone on.
        Bytes ofDevice = {};
    };

    static void NoteStored(Entry& entry, const Bytes& stored);
    CPrimitiveParameter& GetParameter(std::uint32_t id) const;

    const IParameters& m_parameters;
    std::map<std::uint32_t, Entry> m_entries; // By parameter. Guarded by the lock of the stores.
};
