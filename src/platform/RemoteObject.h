// A thread-safe reference to a COM object that belongs to one thread. Proxies use it to call the object.
#pragma once

#include "platform/ComPtr.h"

#include <cstdint>
#include <memory>

class ApartmentQueue;

class RemoteObject
{
public:
    // `interfaceId` must match the type of `object`. Call this function on the thread that owns the object, unless the
    // object is a proxy or implements IAgileObject.
    static std::shared_ptr<RemoteObject> FromObject(IUnknown* object, const GUID& interfaceId); // Throws ComError.

    // Returns the object itself if the current thread may call it directly, and otherwise a proxy. Returns null if
    // `remote` is null.
    static ComPtr<IUnknown> GetForCurrentThread(const std::shared_ptr<RemoteObject>& remote);

    using Work = HRESULT (*)(void* context, IUnknown* object);
    // Runs `work` on the thread that owns the object, and waits for the result. Meanwhile, the calling thread still
    // handles COM calls from other threads.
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
    // The object itself, if it implements IAgileObject. Any thread may then call it directly, without m_apartment and
    // m_objectId.
    const ComPtr<IUnknown> m_agileObject;
    const GUID m_interfaceId;
};
