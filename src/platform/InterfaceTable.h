// Passes COM objects from one thread to another, because a thread must not use another thread's interface pointer
// directly. Register the object on its own thread, and call Get() with the returned cookie on the other thread.
#pragma once

#include "platform/ComPtr.h"

#include <cstdint>

namespace InterfaceTable {

// Keeps `object` alive until Revoke is called. Throws ComError if the thread has no apartment or the interface has no
// proxy class.
std::uint32_t Register(IUnknown* object, const GUID& interfaceId); // Returns a cookie, which is never 0.
template <typename T>
std::uint32_t Register(T* object)
{
    return Register(object, T::iid);
}

// Returns a pointer that the current thread may use: the registered object itself or a proxy. Returns null if the
// cookie is invalid or the object lacks the interface.
ComPtr<IUnknown> Get(std::uint32_t cookie, const GUID& interfaceId);
template <typename T>
ComPtr<T> Get(std::uint32_t cookie)
{
    return ComPtr<T>::Adopt(static_cast<T*>(Get(cookie, T::iid).Detach()));
}

// Releases the object on its own thread, without waiting. An IAgileObject may instead be destroyed on the calling
// thread, so do not hold a lock that its destructor needs.
void Revoke(std::uint32_t cookie); // Thread-safe. Ignores 0 and unknown cookies.

} // namespace InterfaceTable
