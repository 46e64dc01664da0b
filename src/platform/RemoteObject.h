// Lets proxies on any thread call a COM object. The calls run on the object's own thread.
#pragma once

#include "platform/ComPtr.h"

#include <cstdint>
#include <memory>

class ApartmentQueue;

class RemoteObject
{
public:
    // `interfaceId` must match the type of `object`. Call this on the object's thread, unless `object` is thread-safe.
    static std::shared_ptr<RemoteObject> FromObject(IUnknown* object, const GUID& interfaceId); // Throws ComError.

    // Returns the object, or a proxy if the object belongs to another thread.
    static ComPtr<IUnknown> GetForCurrentThread(const std::shared_ptr<RemoteObject>& remote);

    using Work = HRESULT (*)(void* context, IUnknown* object);

    // Calls `work` on the object's thread and returns its result, or RPC_E_DISCONNECTED if the object no longer exists.
    // While waiting for the result, handles other COM calls.
    HRESULT RunOnObjectThread(Work work, void* context);

    const GUID& InterfaceId() const { return m_interfaceId; }

    RemoteObject(std::shared_ptr<ApartmentQueue> apartment, std::uint64_t objectId, const GUID& interfaceId);
    RemoteObject(ComPtr<IUnknown> agileObject, const GUID& interfaceId);
    RemoteObject(const RemoteObject&) = delete;
    RemoteObject& operator=(const RemoteObject&) = delete;
    ~RemoteObject(); // Releases the object on the thread that it belongs to, without waiting.

private:
    const std::shared_ptr<ApartmentQueue> m_apartment;
    const std::uint64_t m_objectId; // The object's id in m_apartment, from ApartmentQueue::ExportObject.

    // Set only if the object implements IAgileObject. Any thread may call such an object directly.
    const ComPtr<IUnknown> m_agileObject;
    const GUID m_interfaceId;
};
