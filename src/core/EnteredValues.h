// The values that the user has entered into the online store and that have not been sent yet. The store shows them, and
// what the device answers meanwhile comes to light if they are withdrawn. Whatever becomes of an older entry of a
// parameter, its newest one stays. Any thread.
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

    // Lets `enter` change the parameter. It answers why it did not, or nothing.
    Text Enter(std::uint32_t parameter, const std::function<Text()>& enter);

    std::uint32_t GetLast(std::uint32_t parameter) const; // The number of its last entry. 0: there is none.

    // Lets `send` write the parameter, and answers whether the device has taken it. If not, its old value comes back.
    bool Send(std::uint32_t parameter, std::uint32_t entry, const std::function<bool()>& send);

    void Withdraw(std::uint32_t parameter, std::uint32_t entry);
    void WithdrawAll();

private:
    using Bytes = std::vector<std::uint8_t>;

    std::optional<Bytes> Uncover(std::uint32_t parameter, std::uint32_t entry);
    void PutBack(std::uint32_t parameter, const std::optional<Bytes>& ofDevice);
    CPrimitiveParameter& GetParameter(std::uint32_t id) const;

    const IParameters& m_parameters;

    // Guarded by the lock of the stores.
    std::map<std::uint32_t, std::uint32_t> m_entries; // The last one of each parameter.
    std::uint32_t m_count = 0;
};
