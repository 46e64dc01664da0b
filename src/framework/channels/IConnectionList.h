// The open connections of the children, by communication reference. Letter case does not count. Any thread.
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
    // Takes it out of the list; the first one for an empty reference. Null if there is none.
    virtual std::shared_ptr<IConnection> TakeConnection(std::u16string_view reference) = 0;
    virtual std::shared_ptr<IConnection> GetConnection(std::u16string_view reference) const = 0;
    virtual std::vector<Text> GetReferences() const = 0;

protected:
    ~IConnectionList() = default;
};
