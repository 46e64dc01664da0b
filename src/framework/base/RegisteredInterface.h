// Makes a COM interface available to all threads. Call Get() before each use, because each thread needs its own
// pointer, and because the interface may be replaced at any time.
#pragma once

#include "platform/InterfaceTable.h"

#include <atomic>

// Registers an interface in InterfaceTable and returns its cookie. Throws CBaseException (InterfaceNotRegistered) if
// the registration fails. Use CRegisteredInterface instead if possible, because it also removes the interface from the
// table.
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

    // Returns a pointer for the calling thread, or null if there is no interface.
    ComPtr<T> Get() const { return InterfaceTable::Get<T>(m_cookie); }

    // Returns the cookie for InterfaceTable::Get(), or 0 if there is no interface. The cookie is unique, so you can
    // also use it as an id.
    std::uint32_t GetCookie() const { return m_cookie; }

private:
    std::atomic<std::uint32_t> m_cookie = 0;
};
