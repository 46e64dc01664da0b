// A thread-safe reference to a COM object that belongs to one thread. It is shared by the object's proxies, the entries
// of InterfaceTable and the arguments of calls between threads.
#pragma once

#include "platform/ComPtr.h"

#include <cstdint>
#include <memory>

class ApartmentQueue;

class RemoteObject
{
public:
    // Creates a reference to `object` that other threads can use. `object` must point to the interface `interfaceId`.
    // It must belong to the calling thread, be a proxy, or implement IAgile. For a proxy, returns the reference that
    // the proxy uses, so that calls go directly to the object's own thread.
    //
    // Throws ComError if the interface has no proxy class or the calling thread has no apartment.
    static std::shared_ptr<RemoteObject> FromObject(IUnknown* object, const GUID& interfaceId);

    // Returns the object itself if the calling thread may use it directly, and otherwise a proxy. Returns null if
    // `remote` is null.
    static ComPtr<IUnknown> GetForCurrentThread(const std::shared_ptr<RemoteObject>& remote);

    // Runs `work` on the object's thread and waits for its result. While it waits, the calling thread serves calls from
    // other threads. Returns RPC_E_DISCONNECTED if the object has been destroyed or its apartment has ended. If `work`
    // fails, its ErrorInfo is copied to the calling thread.
    using Work = HRESULT (*)(void* context, IUnknown* object);
    HRESULT RunOnObjectThread(Work work, void* context);

    const GUID& InterfaceId() const { return m_interfaceId; }

    RemoteObject(std::shared_ptr<ApartmentQueue> apartment, std::uint64_t objectId, const GUID& interfaceId);
    RemoteObject(ComPtr<IUnknown> agileObject, const GUID& interfaceId);
    RemoteObject(const RemoteObject&) = delete;
    RemoteObject& operator=(const RemoteObject&) = delete;
    ~RemoteObject(); // Releases the object later, on the object's own thread.

private:
    const std::shared_ptr<ApartmentQueue> m_apartment;
    const std::uint64_t m_objectId; // The id of the object in m_apartment, from ApartmentQueue::ExportObject.
    // Set if the object implements IAgile. The object is then called directly, and m_apartment and m_objectId are not
    // used.
    const ComPtr<IUnknown> m_agileObject;
    const GUID m_interfaceId;
};
