// Hands interfaces to other threads. A cookie is a number that may be kept, copied and compared anywhere.
#pragma once

#include "platform/ComPtr.h"

#include <cstdint>

namespace InterfaceTable {

// Keeps the object alive until Revoke. Never answers 0. Throws ComError if the thread has entered no apartment or the
// interface has no proxy.
std::uint32_t Register(IUnknown* object, const GUID& interfaceId);
template <typename T>
std::uint32_t Register(T* object)
{
    return Register(object, T::iid);
}

// For the calling thread: the object itself at home, a proxy elsewhere. Null for 0, for unknown and revoked cookies,
// and if the object lacks the interface.
ComPtr<IUnknown> Get(std::uint32_t cookie, const GUID& interfaceId);
template <typename T>
ComPtr<T> Get(std::uint32_t cookie)
{
    return ComPtr<T>::Adopt(static_cast<T*>(Get(cookie, T::iid).Detach()));
}

// On any thread, whatever locks it holds; the object lets go on its own thread. Ignores 0 and unknown cookies.
void Revoke(std::uint32_t cookie);

} // namespace InterfaceTable
