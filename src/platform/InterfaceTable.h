// Passes interfaces between threads. Register returns a cookie, which is a plain number. Any thread can pass the cookie
// to Get, which returns a pointer that the thread may use.
#pragma once

#include "platform/ComPtr.h"

#include <cstdint>

namespace InterfaceTable {

// Registers `object`, and keeps it alive until Revoke is called. The returned cookie is never 0. Throws ComError if the
// calling thread has no apartment or the interface has no proxy class.
std::uint32_t Register(IUnknown* object, const GUID& interfaceId);
template <typename T>
std::uint32_t Register(T* object)
{
    return Register(object, T::iid);
}

// Returns the object itself if the calling thread may use it directly, otherwise a proxy. Returns null if the cookie is
// 0, unknown or revoked, or if the object does not have the interface.
ComPtr<IUnknown> Get(std::uint32_t cookie, const GUID& interfaceId);
template <typename T>
ComPtr<T> Get(std::uint32_t cookie)
{
    return ComPtr<T>::Adopt(static_cast<T*>(Get(cookie, T::iid).Detach()));
}

// Removes the object from the table. Ignores 0 and unknown cookies. Thread-safe.
//
// The object is released later, on its own thread, so the caller may hold locks. Exception: an object that implements
// IAgileObject may be released immediately, on the calling thread.
void Revoke(std::uint32_t cookie);

} // namespace InterfaceTable
