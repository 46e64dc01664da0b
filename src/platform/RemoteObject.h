// A thread-safe reference to a COM object that belongs to one thread. Proxies use it to call the object.
#pragma once

#include "platform/ComPtr.h"

#include <cstdint>
#include <memory>

class ApartmentQueue;

class RemoteObject
{
public:
    // Call this on the thread of `object`, unless it is a proxy or implements IAgileObject. `object` must point to the
    // interface `interfaceId`.
    static std::shared_ptr<RemoteObject> FromObject(IUnknown* object, const GUID& interfaceId); // Throws ComError.

    // Returns a proxy, or the object itself if the calling thread may use it directly. Returns null if `remote` is
    // null.
    static ComPtr<IUnknown> GetForCurrentThread(const std::shared_ptr<RemoteObject>& remote);

    using Work = HRESULT (*)(void* context, IUnknown* object);
    // Runs `work` on the object's thread, while this thread keeps handling other calls. Returns RPC_E_DISCONNECTED if
    // the object or its apartment no longer exists.
    HRESULT RunOnObjectThread(Work work, void* context);

    const GUID& InterfaceId() const { return m_interfaceId; }

    RemoteObject(std::shared_ptr<ApartmentQueue> apartment, std::uint64_t objectId, const GUID& interfaceId);
    RemoteObject(ComPtr<IUnknown> agileObject, const GUID& interfaceId);
    RemoteObject(const RemoteObject&) = delete;
    RemoteObject& operator=(const RemoteObject&) = delete;
    ~RemoteObject(); // Releases the object on its own thread, without waiting.

private:
    const std::shared_ptr<ApartmentQueue> m_apartment;
    const std::uint64_t m_objectId; // The object's id in m_apartment, from ApartmentQueue::ExportObject.
    // Set if the object implements IAgileObject. All threads then call the object directly, without m_apartment and
    // m_objectId.
    const ComPtr<IUnknown> m_agileObject;
    const GUID m_interfaceId;
};
