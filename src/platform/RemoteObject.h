// A thread-safe reference to a COM object that belongs to one thread. Proxies use it to call the object.
#pragma once

#include "platform/ComPtr.h"

#include <cstdint>
#include <memory>

class ApartmentQueue;

class RemoteObject
{
public:
    // Returns a reference that other threads can use to call `object`. Call this function on the object's own thread,
    // unless `object` is a proxy or implements IAgileObject. `object` must point to the interface `interfaceId`.
    //
    // Throws ComError if the interface has no proxy class or the calling thread has no apartment.
    static std::shared_ptr<RemoteObject> FromObject(IUnknown* object, const GUID& interfaceId);

    // Returns the object itself if the calling thread may use it directly, otherwise a proxy. Returns null if `remote`
    // is null.
    static ComPtr<IUnknown> GetForCurrentThread(const std::shared_ptr<RemoteObject>& remote);

    // Runs `work` on the object's thread and returns its result. The calling thread keeps handling calls from other
    // threads while it waits. If `work` fails, its ErrorInfo is copied to the calling thread. Returns
    // RPC_E_DISCONNECTED if the object has been destroyed or its apartment has ended.
    using Work = HRESULT (*)(void* context, IUnknown* object);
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
    // Set only if the object implements IAgileObject. All threads call such an object directly, so m_apartment and
    // m_objectId are not used.
    const ComPtr<IUnknown> m_agileObject;
    const GUID m_interfaceId;
};
