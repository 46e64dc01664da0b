// A proxy forwards method calls to a COM object on another thread. Each interface needs a proxy class:
//
//     class LampProxy final : public Proxy<ILamp>
//     {
//         using Proxy::Proxy;
//         HRESULT TurnOn(BSTR color, VARIANT_BOOL* result) override { return Call(&ILamp::TurnOn, color, result); }
//     };
//     const ProxyRegistration<LampProxy> proxies;
#pragma once

#include "platform/MarshalledArgument.h"

#include <atomic>
#include <tuple>
#include <type_traits>

// Only proxies support this interface, so QueryInterface() shows whether an object is a proxy. QueryInterface() also
// adds a reference. To release the reference, call Release() on the object, because IProxy has no Release().
struct IProxy
{
    static constexpr GUID iid = u"5D0C7F5E-9B1B-4C0F-A1B0-0B7B6E6C2A11"_guid;
    virtual std::shared_ptr<RemoteObject> GetRemoteObject() = 0;

protected:
    ~IProxy() = default;
};

// Stores the proxy class for each interface. If an interface has no proxy class, passing a pointer to this interface to
// another thread fails with E_NOINTERFACE, unless the object supports IAgileObject.
namespace Proxies {
using Factory = ComPtr<IUnknown> (*)(std::shared_ptr<RemoteObject> remote);
void AddFactory(const GUID& interfaceId, Factory factory);
bool HasProxyClass(const GUID& interfaceId);
ComPtr<IUnknown> CreateProxy(const std::shared_ptr<RemoteObject>& remote);

// Sets `object` to a pointer that the current thread can use.
HRESULT QueryInterface(std::shared_ptr<RemoteObject> remote, const GUID& id, void** object);
} // namespace Proxies

// Thread-safe. Two proxies may stand for the same object, so do not compare their pointers.
template <typename Interface_>
class Proxy : public Interface_, public IProxy
{
public:
    using Interface = Interface_;

    explicit Proxy(std::shared_ptr<RemoteObject> remote) : m_remote(std::move(remote)) {}

    HRESULT QueryInterface(const GUID& id, void** object) final
    {
        if (!object) return E_POINTER;
        if (id == Interface::iid || id == IUnknown::iid)
            *object = static_cast<Interface*>(this);
        else if (id == IProxy::iid)
            *object = static_cast<IProxy*>(this);
        else
            return Proxies::QueryInterface(m_remote, id, object);
        AddRef();
        return S_OK;
    }
    std::uint32_t AddRef() final { return ++m_references; }
    std::uint32_t Release() final
    {
        const std::uint32_t left = --m_references;
        if (left == 0) delete this;
        return left;
    }
    std::shared_ptr<RemoteObject> GetRemoteObject() final { return m_remote; }

protected:
    virtual ~Proxy() = default;

    template <typename... Parameters>
    HRESULT Call(HRESULT (Interface::*method)(Parameters...), std::type_identity_t<Parameters>... arguments)
    try {
        // While this thread waits, it may handle a call that destroys this proxy. So keep the RemoteObject alive.
        const std::shared_ptr<RemoteObject> remote = m_remote;
        std::tuple<MarshalledArgument<Parameters>...> marshalled{arguments...};
        auto work = [&](IUnknown* object) {
            return std::apply([&](auto&... each) { return CallMethod(object, method, each...); }, marshalled);
        };
        const HRESULT result = remote->RunOnObjectThread(
            [](void* context, IUnknown* object) { return (*static_cast<decltype(work)*>(context))(object); }, &work);
        std::apply([](auto&... each) { (each.UnmarshalResult(), ...); }, marshalled);
        return result;
    } catch (...) {
        return ResultOfCurrentException();
    }

private:
    template <typename... Parameters>
    static HRESULT CallMethod(IUnknown* object, HRESULT (Interface::*method)(Parameters...),
                              MarshalledArgument<Parameters>&... arguments)
    {
        HRESULT result = S_OK;
        const auto keepFailure = [&](auto step) {
            try {
                step();
            } catch (...) {
                result = ResultOfCurrentException();
            }
        };
        keepFailure([&] { result = (static_cast<Interface*>(object)->*method)(arguments.Unmarshal()...); });
        // Call MarshalResult() even if the object's method has failed, because MarshalResult() also releases the
        // arguments, which must happen on this thread.
        (keepFailure([&] { arguments.MarshalResult(); }), ...);
        return result;
    }

    std::atomic<std::uint32_t> m_references = 1;
    const std::shared_ptr<RemoteObject> m_remote;
};

// Registers proxy classes. Define a global constant of this type next to your proxy classes. For an interface without
// methods of its own, pass Proxy<Interface> instead of writing a proxy class.
template <typename... ProxyClasses>
class ProxyRegistration
{
public:
    ProxyRegistration() { (RegisterProxyClass<ProxyClasses>(), ...); }

private:
    template <typename ProxyClass>
    static void RegisterProxyClass()
    {
        Proxies::AddFactory(ProxyClass::Interface::iid, [](std::shared_ptr<RemoteObject> remote) {
            typename ProxyClass::Interface* proxy = new ProxyClass(std::move(remote));
            return ComPtr<IUnknown>::Adopt(proxy);
        });
    }
};
