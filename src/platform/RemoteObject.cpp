#include "platform/RemoteObject.h"

#include "platform/ApartmentQueue.h"
#include "platform/Proxy.h"

std::shared_ptr<RemoteObject> RemoteObject::Of(IUnknown* object, const GUID& interfaceId)
{
    void* proxy = nullptr;
    if (Succeeded(object->QueryInterface(IRemote::iid, &proxy))) {
        const ComPtr<IUnknown> held = ComPtr<IUnknown>::Adopt(object);
        return static_cast<IRemote*>(proxy)->Remote();
    }
    void* agile = nullptr;
    if (Succeeded(object->QueryInterface(IAgile::iid, &agile))) {
        static_cast<IAgile*>(agile)->Release();
        return std::make_shared<RemoteObject>(ComPtr<IUnknown>(object), interfaceId);
    }
    if (!Proxies::Has(interfaceId)) throw ComError(E_NOINTERFACE, {});
    const std::shared_ptr<ApartmentQueue> home = ApartmentQueue::Required();
    return std::make_shared<RemoteObject>(home, home->Keep(object), interfaceId);
}

ComPtr<IUnknown> RemoteObject::Here(const std::shared_ptr<RemoteObject>& remote)
{
    if (!remote) return nullptr;
    if (remote->m_agile) return remote->m_agile;
    if (remote->m_home == ApartmentQueue::Current()) {
        if (IUnknown* const object = remote->m_home->Find(remote->m_object)) return object;
    }
    return Proxies::Make(remote);
}

HRESULT RemoteObject::Call(Work work, void* context)
{
    std::shared_ptr<ApartmentQueue> caller = ApartmentQueue::Current();
    if (caller == m_home) {
        IUnknown* const object = m_home->Find(m_object);
        return object ? work(context, object) : RPC_E_DISCONNECTED;
    }
    if (!caller) caller = std::make_shared<ApartmentQueue>(); // Nobody calls back here, but the answer needs a place.

    PendingCall call{m_object, work, context, caller};
    m_home->Submit(call);
    caller->WaitForAnswer(call);
    if (Failed(call.result)) SetErrorInfo(std::move(call.errorInfo));
    return call.result;
}

RemoteObject::RemoteObject(std::shared_ptr<ApartmentQueue> home, std::uint64_t object, const GUID& interfaceId)
    : m_home(std::move(home)),
      m_object(object),
      m_interfaceId(interfaceId)
{
}

RemoteObject::RemoteObject(ComPtr<IUnknown> agile, const GUID& interfaceId)
    : m_object(0),
      m_agile(std::move(agile)),
      m_interfaceId(interfaceId)
{
}

RemoteObject::~RemoteObject()
{
    if (m_home) m_home->LetGo(m_object);
}
