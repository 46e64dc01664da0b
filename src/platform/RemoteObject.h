// A thread-safe reference to a COM object that belongs to one thread. Proxies use it to call the object.
#pragma once

#include "platform/ComPtr.h"

#include <cstdint>
#include <memory>

class ApartmentQueue;

class RemoteObject
{
public:
    // `object` must point to the interface `interfaceId`. Must be called on the object's thread, except for proxies and
    // IAgileObject.
    static std::shared_ptr<RemoteObject> FromObject(IUnknown* object, const GUID& interfaceId); // Throws ComError.

    // Returns a proxy, or the object itself if the current thread may use it directly. Returns null if `remote` is
    // null.
    static ComPtr<IUnknown> GetForCurrentThread(const std::shared_ptr<RemoteObject>& remote);

    using Work = HRESULT (*)(void* context, IUnknown* object);
    // Runs `work` on the object's thread and waits for the result. Meanwhile, handles COM calls from other threads.
    HRESULT RunOnObjectThread(Work work, void* context); // Fails with RPC_E_DISCONNECTED if the object is gone.

    const GUID& InterfaceId() const { return m_interfaceId; }

    RemoteObject(std::shared_ptr<ApartmentQueue> apartment, std::uint64_t objectId, const GUID& interfaceId);
    RemoteObject(ComPtr<IUnknown> agileObject, const GUID& interfaceId);
    RemoteObject(const RemoteObject&) = delete;
    RemoteObject& operator=(const RemoteObject&) = delete;
    ~RemoteObject(); // Releases the object on its own thread, without waiting.

private:
    const std::shared_ptr<ApartmentQueue> m_apartment;
    const std::uint64_t m_objectId; // The object's id in m_apartment, from ApartmentQueue::ExportObject.
    // Null unless the object implements IAgileObject. Such an object needs no proxy, and m_apartment and m_objectId are
    // unused.
    const ComPtr<IUnknown> m_agileObject;
    const GUID m_interfaceId;
};
