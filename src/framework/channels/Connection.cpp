#include "framework/channels/Connection.h"

#include "platform/Guid.h"

#include <utility>

CConnection::CConnection(IFdtCommunicationEvents* callback) : m_childCallback(callback), m_reference(NewGuidText()) {}

void CConnection::SetProperty(std::u16string_view name, std::u16string_view value)
{
    const std::scoped_lock lock(m_mutex);
    m_properties.insert_or_assign(Text(name), Text(value));
}

Text CConnection::GetProperty(std::u16string_view name) const
{
    const std::scoped_lock lock(m_mutex);
    const auto found = m_properties.find(name);
    return found == m_properties.end() ? Text() : found->second;
}

void CConnection::BeginOptimization()
{
    ComPtr<IFdtCommunicationEvents> callback = GetCommunicationEvents();
    const std::scoped_lock lock(m_mutex);
    std::swap(m_callbackDuringOptimization, callback);
}

void CConnection::EndOptimization()
{
    // Must be declared before `lock`: releasing the callback may run code that locks the mutex again.
    ComPtr<IFdtCommunicationEvents> callback;
    const std::scoped_lock lock(m_mutex);
    std::swap(m_callbackDuringOptimization, callback);
}
