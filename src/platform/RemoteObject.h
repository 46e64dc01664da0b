// A thread-safe reference to a COM object that belongs to one thread. Proxies use it to call the object.
#pragma once

#include "platform/ComPtr.h"

#include <cstdint>
#include <memory>

class ApartmentQueue;

class RemoteObject
{
public:
    // `interfaceId` must be the id of the interface that `object` points to. Call this on the object's own thread,
    // unless the object is a proxy or implements IAgileObject.
    static std::shared_ptr<RemoteObject> FromObject(IUnknown* object, const GUID& interfaceId); // Throws ComError.

    // Returns a proxy, or the object itself if the current thread may use it directly. Returns null if `remote` is
    // null.
    static ComPtr<IUnknown> GetForCurrentThread(const std::shared_ptr<RemoteObject>& remote);

    using Work = HRESULT (*)(void* context, IUnknown* object);
    // Runs `work` on the object's thread and waits for the result. While it waits, the calling thread handles COM calls
    // from other threads.
    HRESULT RunOnObjectThread(Work work, void* context); // Fails with RPC_E_DISCONNECTED if the object is gone.

    const GUID& InterfaceId() const { return m_interfaceId; }

    RemoteObject(std::shared_ptr<ApartmentQueue> apartment, std::uint64_t objectId, const GUID& interfaceId);
    RemoteObject(ComPtr<IUnknown> agileObject, const GUID& interfaceId);
    RemoteObject(const RemoteObject&) = delete;
    RemoteObject& operator=(const RemoteObject&) = delete;
    ~RemoteObject(); // Releases the object on the thread that it belongs to, without waiting.

private:
    const std::shared_ptr<ApartmentQueue> m_apartment;
    const std::uint64_t m_objectId; // The object's id in m_apartment, from ApartmentQueue::ExportObject.
    // Set only if the object implements IAgileObject. Any thread may then call it directly, so m_apartment and
    // m_objectId are not used.
    const ComPtr<IUnknown> m_agileObject;
    const GUID m_interfaceId;
};
