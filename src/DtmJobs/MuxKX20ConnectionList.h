#pragma once

#include "framework/channels/IConnectionList.h"

#include <map>
#include <mutex>

class CMuxKX20ConnectionList final : public IConnectionList
{
public:
    std::size_t GetCount() const override;
    bool Contains(std::u16string_view reference) const override;

    // Throws CBaseException if `connection` is null.
    void AddConnection(std::shared_ptr<IConnection> connection) override;

    std::shared_ptr<IConnection> TakeConnection(std::u16string_view reference) override;
    std::shared_ptr<IConnection> GetConnection(std::u16string_view reference) const override;
    std::vector<Text> GetReferences() const override;

    // Locks this list and then `target`. To avoid a deadlock, never move connections in the opposite direction at the
    // same time.
    void MoveAllTo(CMuxKX20ConnectionList& target);

private:
    mutable std::mutex m_mutex;

    // The key is the communication reference, the string that identifies the connection, in lowercase.
    std::map<Text, std::shared_ptr<IConnection>> m_connections;
};
