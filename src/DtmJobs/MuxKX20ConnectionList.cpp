#include "DtmJobs/MuxKX20ConnectionList.h"

#include "framework/base/BaseException.h"

std::size_t CMuxKX20ConnectionList::GetCount() const
{
    const std::scoped_lock lock(m_mutex);
    return m_connections.size();
}

bool CMuxKX20ConnectionList::Contains(std::u16string_view reference) const
{
    const std::scoped_lock lock(m_mutex);
    return m_connections.contains(ToLower(reference));
}

void CMuxKX20ConnectionList::AddConnection(std::shared_ptr<IConnection> connection)
{
    if (!connection) throw CBaseException(u"CConnectionList::AddConnection", BaseErrorCode::InvalidArgument);
    const std::scoped_lock lock(m_mutex);
    m_connections.insert_or_assign(ToLower(connection->GetCommunicationReference()), std::move(connection));
}

std::shared_ptr<IConnection> CMuxKX20ConnectionList::TakeConnection(std::u16string_view reference)
{
    const std::scoped_lock lock(m_mutex);
    const auto found = reference.empty() ? m_connections.begin() : m_connections.find(ToLower(reference));
    if (found == m_connections.end()) return nullptr;
    return m_connections.extract(found).mapped();
}

std::shared_ptr<IConnection> CMuxKX20ConnectionList::GetConnection(std::u16string_view reference) const
{
    const std::scoped_lock lock(m_mutex);
    const auto found = m_connections.find(ToLower(reference));
    return found == m_connections.end() ? nullptr : found->second;
}

std::vector<Text> CMuxKX20ConnectionList::GetReferences() const
{
    const std::scoped_lock lock(m_mutex);
    std::vector<Text> references;
    for (const auto& [key, connection] : m_connections)
        references.push_back(connection->GetCommunicationReference());
    return references;
}

void CMuxKX20ConnectionList::MoveAllTo(CMuxKX20ConnectionList& target)
{
    const std::scoped_lock lock(m_mutex);
    for (auto& [key, connection] : m_connections)
        target.AddConnection(std::move(connection));
    m_connections.clear();
}
