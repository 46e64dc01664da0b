// The open connections of the child DTMs. Each connection is identified by its communication reference, which is
// case-insensitive. Thread-safe.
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

    // Removes and returns the connection with this reference, or the first connection in the list if `reference` is
    // empty. Returns null if there is no such connection.
    virtual std::shared_ptr<IConnection> TakeConnection(std::u16string_view reference) = 0;

    // Returns null if there is no open connection with this reference.
    virtual std::shared_ptr<IConnection> GetConnection(std::u16string_view reference) const = 0;
    virtual std::vector<Text> GetReferences() const = 0;

protected:
    ~IConnectionList() = default;
};
