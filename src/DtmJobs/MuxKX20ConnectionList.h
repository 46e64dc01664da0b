#pragma once

#include "framework/channels/IConnectionList.h"

#include <map>
#include <mutex>

class CMuxKX20ConnectionList final : public IConnectionList
{
public:
    std::size_t GetCount() const override;
    bool Contains(std::u16string_view reference) const override;
    void AddConnection(std::shared_ptr<IConnection> connection) override; // Throws CBaseException for null.
    std::shared_ptr<IConnection> TakeConnection(std::u16string_view reference) override;
    std::shared_ptr<IConnection> GetConnection(std::u16string_view reference) const override;
    std::vector<Text> GetReferences() const override;

    void MoveAllTo(CMuxKX20ConnectionList& target);

private:
    mutable std::mutex m_mutex; // Guards the map. Of two lists, the source is locked first.
    std::map<Text, std::shared_ptr<IConnection>> m_connections; // By lower-cased reference.
};
