// What a HART command carries: the items of its request and of its response, in the order of their bytes.
#pragma once

#include "DeviceModel/parameters/IndexReference.h"

#include <cstdint>
#include <vector>

enum class TransactionItemKind
{
    Parameter,        // The value of a parameter.
    FixedByte,        // One byte that says nothing about the device.
    IndexedParameter, // The value of the member that the index path leads to.
};

struct CTransactionItem
{
    TransactionItemKind kind = TransactionItemKind::Parameter;
    std::uint32_t parameter = 0;
    std::uint32_t mask = 0; // The bits that the value has in bytes shared with its neighbours; 0 is whole bytes.
    std::int32_t index = c_noIndex; // Kept for the description; it has no influence on the data.
    std::uint8_t fixedByte = 0;
    std::vector<IndexReference> indexPath{};
};

class CTransaction
{
public:
    using Items = std::vector<CTransactionItem>;

    explicit CTransaction(std::uint32_t number) : m_number(number) {}
    virtual ~CTransaction() = default;

    std::uint32_t GetNumber() const { return m_number; }
    Items& GetRequestItems() { return m_requestItems; }
    const Items& GetRequestItems() const { return m_requestItems; }
    Items& GetResponseItems() { return m_responseItems; }
    const Items& GetResponseItems() const { return m_responseItems; }

    void AddRequestParameter(std::uint32_t parameter, std::uint32_t mask = 0, std::int32_t index = c_noIndex);
    void AddResponseParameter(std::uint32_t parameter, std::uint32_t mask = 0, std::int32_t index = c_noIndex);
    void AddResponseByte(std::uint8_t value);

private:
    const std::uint32_t m_number;
    Items m_requestItems;
    Items m_responseItems;
};
