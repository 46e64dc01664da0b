// Stands for an object of another thread. Each interface that crosses threads has one, a line a method:
//
//     class LampProxy final : public Proxy<ILamp>
//     {
//         using Proxy::Proxy;
//         HRESULT TurnOn(BSTR colour, VARIANT_BOOL* result) override { return Call(&ILamp::TurnOn, colour, result); }
//     };
//     const ProxyRegistration<LampProxy> proxies;
//
// An interface without methods needs no class: Proxy<ILamp> will do.
//
// A proxy belongs to no thread: it may be called, copied and released anywhere. Two proxies of one object are two
// pointers, so comparing them tells nothing.
#pragma once

#include "platform/Travelling.h"

#include <atomic>
#include <tuple>
#include <type_traits>

// How a proxy is told from an object at home. It counts no references of its own.
struct IRemote
{
    static constexpr GUID iid = u"5D0C7F5E-9B1B-4C0F-A1B0-0B7B6E6C2A11"_guid;
    virtual std::shared_ptr<RemoteObject> Remote() = 0;

protected:
    ~IRemote() = default;
};

// The proxy class of each interface. An interface without one stays on its thread: it counts as E_NOINTERFACE.
namespace Proxies {
using Factory = ComPtr<IUnknown> (*)(std::shared_ptr<RemoteObject> remote);
void Add(const GUID& interfaceId, Factory factory);
bool Has(const GUID& interfaceId);
ComPtr<IUnknown> Make(const std::shared_ptr<RemoteObject>& remote);

// Asks the remote object for another of its interfaces.
HRESULT QueryInterface(std::shared_ptr<RemoteObject> remote, const GUID& id, void** object);
} // namespace Proxies

template <typename Interface_>
class Proxy : public Interface_, public IRemote
{
public:
    using Interface = Interface_;

    explicit Proxy(std::shared_ptr<RemoteObject> remote) : m_remote(std::move(remote)) {}

    HRESULT QueryInterface(const GUID& id, void** object) final
    {
        if (!object) return E_POINTER;
        if (id == Interface::iid || id == IUnknown::iid)
            *object = static_cast<Interface*>(this);
        else if (id == IRemote::iid)
            *object = static_cast<IRemote*>(this);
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
    std::shared_ptr<RemoteObject> Remote() final { return m_remote; }

protected:
    virtual ~Proxy() = default;

    template <typename... Parameters>
    HRESULT Call(HRESULT (Interface::*method)(Parameters...), std::type_identity_t<Parameters>... arguments)
    try {
        // A call that is served meanwhile may drop the last reference to this proxy.
        const std::shared_ptr<RemoteObject> remote = m_remote;
        std::tuple<Travelling<Parameters>...> travelling{arguments...};
        auto work = [&](IUnknown* object) {
            return std::apply([&](auto&... each) { return CallAtHome(object, method, each...); }, travelling);
        };
        const HRESULT result = remote->Call(
            [](void* context, IUnknown* object) { return (*static_cast<decltype(work)*>(context))(object); }, &work);
        std::apply([](auto&... each) { (each.Arrive(), ...); }, travelling);
        return result;
    } catch (...) {
        return ResultOfCurrentException();
    }

private:
    template <typename... Parameters>
    static HRESULT CallAtHome(IUnknown* object, HRESULT (Interface::*method)(Parameters...),
                              Travelling<Parameters>&... arguments)
    {
        HRESULT result = S_OK;
        const auto keepFailure = [&](auto step) {
            try {
                step();
            } catch (...) {
                result = ResultOfCurrentException();
            }
        };
        keepFailure([&] { result = (static_cast<Interface*>(object)->*method)(arguments.AtHome()...); });
        (keepFailure([&] { arguments.Leave(); }), ...); // Each of them, as what was made here must end here.
        return result;
    }

    std::atomic<std::uint32_t> m_references = 1;
    const std::shared_ptr<RemoteObject> m_remote;
};

// Enters proxy classes in the table for as long as the process runs.
template <typename... ProxyClasses>
class ProxyRegistration
{
public:
    ProxyRegistration() { (Add<ProxyClasses>(), ...); }

private:
    template <typename ProxyClass>
    static void Add()
    {
        Proxies::Add(ProxyClass::Interface::iid, [](std::shared_ptr<RemoteObject> remote) {
            typename ProxyClass::Interface* proxy = new ProxyClass(std::move(remote));
            return ComPtr<IUnknown>::Adopt(proxy);
        });
    }
};
