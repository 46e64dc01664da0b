// An interface that any thread may use: each fetches it anew before it calls, also while the holder's owner replaces
// it. Its registration ends with this holder.
#pragma once

#include "platform/InterfaceTable.h"

#include <atomic>

// Throws CBaseException InterfaceNotRegistered. For holders that cannot be a CRegisteredInterface.
std::uint32_t RegisterInterface(IUnknown* object, const GUID& interfaceId);

template <typename T>
class CRegisteredInterface
{
public:
    CRegisteredInterface() = default; // None.
    explicit CRegisteredInterface(T* object) : m_cookie(object ? RegisterInterface(object, T::iid) : 0) {}
    CRegisteredInterface(CRegisteredInterface&& other) noexcept : m_cookie(other.m_cookie.exchange(0)) {}
    CRegisteredInterface& operator=(CRegisteredInterface other) noexcept
    {
        other.m_cookie = m_cookie.exchange(other.m_cookie);
        return *this;
    }
    ~CRegisteredInterface() { InterfaceTable::Revoke(m_cookie); }

    // For the calling thread; null if there is none.
    ComPtr<T> Get() const { return InterfaceTable::Get<T>(m_cookie); }

    // For others who fetch it with InterfaceTable::Get or want to tell it from others. 0 if there is none.
    std::uint32_t Cookie() const { return m_cookie; }

private:
    std::atomic<std::uint32_t> m_cookie = 0;
};
