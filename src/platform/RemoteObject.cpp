/*
 * Represents an object either by its apartment and an id there, or, if it is agile, by a direct
 * pointer. FromObject() picks the form, GetForCurrentThread() turns it back into a usable pointer,
 * and proxies send their calls through RunOnObjectThread().
 */
#include "platform/RemoteObject.h"

#include "platform/ApartmentQueue.h"
#include "platform/Proxy.h"

std::shared_ptr<RemoteObject> RemoteObject::FromObject(IUnknown* object, const GUID& interfaceId)
{
    void* proxy = nullptr;
    if (Succeeded(object->QueryInterface(IProxy::iid, &proxy))) {
        // QueryInterface() has added a reference to `object`, which `held` releases. IProxy itself has no Release().
        const ComPtr<IUnknown> held = ComPtr<IUnknown>::Adopt(object);
        // Reuses the proxy's own RemoteObject, so that calls do not pass through a chain of
        // proxies.
        return static_cast<IProxy*>(proxy)->GetRemoteObject();
    }
    void* agile = nullptr;
    if (Succeeded(object->QueryInterface(IAgileObject::iid, &agile))) {
        // The query only tests for the interface, so give back the reference that it added.
        static_cast<IAgileObject*>(agile)->Release();
        return std::make_shared<RemoteObject>(ComPtr<IUnknown>(object), interfaceId);
    }
    if (!Proxies::HasProxyClass(interfaceId)) throw ComError(E_NOINTERFACE, {});
    const std::shared_ptr<ApartmentQueue> apartment = ApartmentQueue::CurrentOrThrow();
    return std::make_shared<RemoteObject>(apartment, apartment->ExportObject(object), interfaceId);
}

ComPtr<IUnknown> RemoteObject::GetForCurrentThread(const std::shared_ptr<RemoteObject>& remote)
{
    if (!remote) return nullptr;
    if (remote->m_agileObject) return remote->m_agileObject;
    // On the object's own thread, callers get the object itself. If it is no longer exported, they
    // get a proxy whose calls return RPC_E_DISCONNECTED.
    if (remote->m_apartment == ApartmentQueue::Current()) {
        if (IUnknown* const object = remote->m_apartment->FindExportedObject(remote->m_objectId)) return object;
    }
    return Proxies::CreateProxy(remote);
}

// Needs m_apartment, which is null for agile objects; GetForCurrentThread() returns those without
// a proxy.
HRESULT RemoteObject::RunOnObjectThread(Work work, void* context)
{
    std::shared_ptr<ApartmentQueue> caller = ApartmentQueue::Current();
    if (caller == m_apartment) {
        IUnknown* const object = m_apartment->FindExportedObject(m_objectId);
        return object ? work(context, object) : RPC_E_DISCONNECTED;
    }
    // A thread without an apartment has no queue to receive the result, so create a temporary queue.
    if (!caller) caller = std::make_shared<ApartmentQueue>();

    // `context` usually points into the caller's stack, so this function must not return before
    // the work has finished.
    PendingCall call{m_objectId, work, context, caller};
    m_apartment->Submit(call);
    caller->WaitForResult(call);
    // Error information belongs to a thread, so pass it on to the calling one.
    if (Failed(call.result)) SetErrorInfo(std::move(call.errorInfo));
    return call.result;
}

RemoteObject::RemoteObject(std::shared_ptr<ApartmentQueue> apartment, std::uint64_t objectId, const GUID& interfaceId)
    : m_apartment(std::move(apartment)),
      m_objectId(objectId),
      m_interfaceId(interfaceId)
{
}

RemoteObject::RemoteObject(ComPtr<IUnknown> agileObject, const GUID& interfaceId)
    : m_objectId(0),
      m_agileObject(std::move(agileObject)),
      m_interfaceId(interfaceId)
{
}

RemoteObject::~RemoteObject()
{
    // An agile object has no apartment and is released by m_agileObject on the current thread.
    if (m_apartment) m_apartment->PostRelease(m_objectId);
}
