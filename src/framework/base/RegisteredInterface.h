// Lets several threads use the same COM interface. A COM pointer is only valid on one thread, so each thread must call
// Get() for its own.
#pragma once

#include "platform/InterfaceTable.h"

#include <atomic>

// Makes `object` available to other threads, which pass the returned cookie to InterfaceTable::Get(). Throws
// CBaseException on error. Use CRegisteredInterface instead if you can: it unregisters the object automatically.
std::uint32_t RegisterInterface(IUnknown* object, const GUID& interfaceId);

template <typename T>
class CRegisteredInterface
{
public:
    CRegisteredInterface() = default; // Holds no interface.
    explicit CRegisteredInterface(T* object) : m_cookie(object ? RegisterInterface(object, T::iid) : 0) {}
    CRegisteredInterface(CRegisteredInterface&& other) noexcept : m_cookie(other.m_cookie.exchange(0)) {}
    CRegisteredInterface& operator=(CRegisteredInterface other) noexcept
    {
        other.m_cookie = m_cookie.exchange(other.m_cookie);
        return *this;
    }
    ~CRegisteredInterface() { InterfaceTable::Revoke(m_cookie); }

    // Returns a pointer that only the calling thread may use, or null if there is no interface.
    ComPtr<T> Get() const { return InterfaceTable::Get<T>(m_cookie); }

    // Returns the cookie for InterfaceTable::Get(), or 0 if there is no interface. The cookie is unique, so you can use
    // it as an id.
    std::uint32_t GetCookie() const { return m_cookie; }

private:
    std::atomic<std::uint32_t> m_cookie = 0;
};
