// Lets several threads use the same COM object. Each thread must get its own pointer with Get().
#pragma once

#include "platform/InterfaceTable.h"

#include <atomic>

// Returns a cookie that other threads can use to get `object` from InterfaceTable. Throws CBaseException on error.
// Prefer CRegisteredInterface, which also unregisters `object`.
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

    // Returns null if no interface is registered. Use the pointer only on the calling thread.
    ComPtr<T> Get() const { return InterfaceTable::Get<T>(m_cookie); }

    // Returns the unique cookie for InterfaceTable::Get(), or 0 if no interface is registered.
    std::uint32_t GetCookie() const { return m_cookie; }

private:
    std::atomic<std::uint32_t> m_cookie = 0;
};
