// The open connections of the child DTMs. Each connection has a communication reference, a case-insensitive string that
// identifies the connection. Thread-safe.
#pragma once

#include "framework/channels/IConnection.h"

#include <memory>
#include <vector>

class IConnectionList
{
public:
    virtual std::size_t GetCount() const = 0;
    virtual bool Contains(std::u16string_view reference) const = 0;
    virtual void AddConnection(std::shared_ptr<IConnection> connection) = 0;

    // Removes the connection and returns it, or null if not found. An empty `reference` means the first connection.
    virtual std::shared_ptr<IConnection> TakeConnection(std::u16string_view reference) = 0;

    // Returns null if there is no open connection with this reference.
    virtual std::shared_ptr<IConnection> GetConnection(std::u16string_view reference) const = 0;
    virtual std::vector<Text> GetReferences() const = 0;

protected:
    ~IConnectionList() = default;
};
