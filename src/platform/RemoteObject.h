// What a thread holds of an object at home on another one. Proxies, the interface table and travelling arguments share
// it.
#pragma once

#include "platform/ComPtr.h"

#include <cstdint>
#include <memory>

class ApartmentQueue;

class RemoteObject
{
public:
    // Refers to `object`, which is one of this thread's own or a proxy; then the reference leads straight to its home.
    // `object` must be the interface that `interfaceId` names. Throws ComError as InterfaceTable::Register does.
    static std::shared_ptr<RemoteObject> Of(IUnknown* object, const GUID& interfaceId);

    // The object for the calling thread: itself at home, a proxy elsewhere. Null for null.
    static ComPtr<IUnknown> Here(const std::shared_ptr<RemoteObject>& remote);

    // Runs `work` on the object's thread and waits for its answer, serving the calls that come meanwhile.
    // RPC_E_DISCONNECTED if the object's apartment has ended. Error information travels along.
    using Work = HRESULT (*)(void* context, IUnknown* object);
    HRESULT Call(Work work, void* context);

    const GUID& InterfaceId() const { return m_interfaceId; }

    RemoteObject(std::shared_ptr<ApartmentQueue> home, std::uint64_t object, const GUID& interfaceId);
    RemoteObject(ComPtr<IUnknown> agile, const GUID& interfaceId);
    RemoteObject(const RemoteObject&) = delete;
    RemoteObject& operator=(const RemoteObject&) = delete;
    ~RemoteObject(); // Posts the release to the object's thread.

private:
    const std::shared_ptr<ApartmentQueue> m_home;
    const std::uint64_t m_object;   // As the home numbers it: only there may it be touched.
    const ComPtr<IUnknown> m_agile; // In place of both, an object that has no home.
    const GUID m_interfaceId;
};
