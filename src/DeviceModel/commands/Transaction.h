// The items that a device command sends and receives, in the order in which they are transmitted.
#pragma once

#include "DeviceModel/parameters/IndexReference.h"

#include <cstdint>
#include <vector>

enum class TransactionItemKind
{
    Parameter,
    FixedByte,        // A constant byte in requests. Ignored in responses.
    IndexedParameter, // One element of `parameter`, which is an array or collection. `indexPath` selects the element.
};

struct CTransactionItem
{
    TransactionItemKind kind = TransactionItemKind::Parameter;
    std::uint32_t parameter = 0;

    // The bits that hold the value. 0 if the value fills whole bytes.
    std::uint32_t mask = 0;
    std::int32_t unusedIndex = c_noIndex;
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

    void AddRequestParameter(std::uint32_t parameter, std::uint32_t mask = 0, std::int32_t unusedIndex = c_noIndex);
    void AddResponseParameter(std::uint32_t parameter, std::uint32_t mask = 0, std::int32_t unusedIndex = c_noIndex);
    void AddResponseByte(std::uint8_t fixedByte);

private:
    const std::uint32_t m_number;
    Items m_requestItems;
    Items m_responseItems;
};
