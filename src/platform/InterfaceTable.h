// Shares COM objects between threads. Register() returns a cookie that any thread can pass to Get().
#pragma once

#include "platform/ComPtr.h"

#include <cstdint>

namespace InterfaceTable {

// Makes `object` available to other threads and keeps it alive until Revoke() is called. Returns a cookie for Get() and
// Revoke(). The cookie is never 0. Must be called on the object's thread. Throws ComError if this thread has no
// apartment or the interface has no proxy class.
std::uint32_t Register(IUnknown* object, const GUID& interfaceId);
template <typename T>
std::uint32_t Register(T* object)
{
    return Register(object, T::iid);
}

// Returns a pointer that the current thread can use, or null if the object or interface is not found.
ComPtr<IUnknown> Get(std::uint32_t cookie, const GUID& interfaceId);
template <typename T>
ComPtr<T> Get(std::uint32_t cookie)
{
    return ComPtr<T>::Adopt(static_cast<T*>(Get(cookie, T::iid).Detach()));
}

// Removes the object from the table. Thread-safe. Ignores 0 and unknown cookies. Do not hold a lock that the object's
// destructor needs, because an IAgileObject may be destroyed during this call. Other objects are released later, on
// their own thread.
void Revoke(std::uint32_t cookie);

} // namespace InterfaceTable
