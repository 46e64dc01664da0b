// A thread must not use the interface pointer of another thread directly. Instead, register the object on its own
// thread, and pass the returned cookie to Get() on the other thread.
#pragma once

#include "platform/ComPtr.h"

#include <cstdint>

namespace InterfaceTable {

// Keeps `object` alive until Revoke() is called. Returns a cookie, never 0, that other threads can pass to Get().
// Throws ComError if the thread has no apartment or the interface has no proxy class.
std::uint32_t Register(IUnknown* object, const GUID& interfaceId);
template <typename T>
std::uint32_t Register(T* object)
{
    return Register(object, T::iid);
}

// Returns the registered object, or a proxy for it if the object belongs to another thread. Returns null if the cookie
// is invalid or the object lacks the interface.
ComPtr<IUnknown> Get(std::uint32_t cookie, const GUID& interfaceId);
template <typename T>
ComPtr<T> Get(std::uint32_t cookie)
{
    return ComPtr<T>::Adopt(static_cast<T*>(Get(cookie, T::iid).Detach()));
}

// Releases the object later, on the thread that the object belongs to. An IAgileObject may be destroyed before Revoke()
// returns, so do not hold a lock that its destructor needs.
void Revoke(std::uint32_t cookie); // Thread-safe. Ignores 0 and unknown cookies.

} // namespace InterfaceTable
