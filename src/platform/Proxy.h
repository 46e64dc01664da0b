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
// A proxy belongs to no thread: it may be called, copied and released anywhere.
#pragma once

#include "platform/RemoteObject.h"
#include "platform/Variant.h"

#include <atomic>
#include <concepts>
#include <tuple>
#include <type_traits>

// How a proxy is told from an object at home.
struct IRemote : IUnknown
{
    static constexpr GUID iid = u"5D0C7F5E-9B1B-4C0F-A1B0-0B7B6E6C2A11"_guid;
    virtual std::shared_ptr<RemoteObject> Remote() = 0;

protected:
    ~IRemote() = default;
};

namespace Proxies {
using Factory = ComPtr<IUnknown> (*)(std::shared_ptr<RemoteObject> remote);
void Add(const GUID& interfaceId, Factory factory);
bool Has(const GUID& interfaceId);
// Asks the remote object for another of its interfaces.
HRESULT QueryInterface(const std::shared_ptr<RemoteObject>& remote, const GUID& id, void** object);
} // namespace Proxies

// Arguments on their way to another thread and back. What a type needs beyond its plain value stands in a
// specialization: the constructor runs on the calling thread, AtHome and Leave before and after the call on the
// object's thread, and Arrive on the calling thread again. Results are written straight into the caller's variables,
// which wait with it.
template <typename T>
class Travelling
{
public:
    explicit Travelling(T value) : m_value(value) {}
    T AtHome() { return m_value; }
    void Leave() {}
    void Arrive() {}

private:
    T m_value;
};

// Copied, because a call that is served meanwhile may replace the caller's text.
template <>
class Travelling<BSTR>
{
public:
    explicit Travelling(BSTR text) : m_text(text ? Bstr(View(text)) : Bstr()) {}
    BSTR AtHome() { return m_text.Get(); }
    void Leave() {}
    void Arrive() {}

private:
    Bstr m_text;
};

template <typename T>
concept ComInterface = std::derived_from<T, IUnknown>;

template <ComInterface T>
class Travelling<T*>
{
public:
    explicit Travelling(T* object) : m_remote(object ? RemoteObject::Of(object, T::iid) : nullptr) {}
    T* AtHome()
    {
        m_here = RemoteObject::Here(m_remote);
        return static_cast<T*>(m_here.Get());
    }
    void Leave() { m_here = nullptr; }
    void Arrive() {}

private:
    std::shared_ptr<RemoteObject> m_remote;
    ComPtr<IUnknown> m_here;
};

template <ComInterface T>
class Travelling<T**>
{
public:
    explicit Travelling(T** result) : m_result(result) {}
    T** AtHome() { return m_result ? m_object.Out() : nullptr; }
    void Leave()
    {
        if (m_object) m_remote = RemoteObject::Of(m_object.Get(), T::iid);
        m_object = nullptr;
    }
    void Arrive()
    {
        if (m_result) *m_result = static_cast<T*>(RemoteObject::Here(m_remote).Detach());
    }

private:
    T** m_result;
    ComPtr<T> m_object;
    std::shared_ptr<RemoteObject> m_remote;
};

// A value on its way: copied, and an interface inside it travels like any other.
class TravellingVariant
{
public:
    void Pack(const VARIANT& value);
    Variant Unpack() const;

private:
    Variant m_value;
    std::shared_ptr<RemoteObject> m_remote;
};

template <>
class Travelling<VARIANT>
{
public:
    explicit Travelling(const VARIANT& value) { m_packed.Pack(value); }
    VARIANT AtHome()
    {
        m_here = m_packed.Unpack();
        return m_here.Get();
    }
    void Leave() { m_here = {}; }
    void Arrive() {}

private:
    TravellingVariant m_packed;
    Variant m_here;
};

template <>
class Travelling<const VARIANT*>
{
public:
    explicit Travelling(const VARIANT* value) : m_isNull(!value), m_value(value ? *value : Variant().Get()) {}
    const VARIANT* AtHome()
    {
        m_here = m_value.AtHome();
        return m_isNull ? nullptr : &m_here;
    }
    void Leave() { m_value.Leave(); }
    void Arrive() {}

private:
    bool m_isNull;
    Travelling<VARIANT> m_value;
    VARIANT m_here{};
};

template <>
class Travelling<VARIANT*>
{
public:
    explicit Travelling(VARIANT* result) : m_result(result) {}
    VARIANT* AtHome() { return m_result ? m_here.Out() : nullptr; }
    void Leave()
    {
        m_packed.Pack(m_here.Get());
        m_here = {};
    }
    void Arrive()
    {
        if (m_result) *m_result = m_packed.Unpack().Detach();
    }

private:
    VARIANT* m_result;
    Variant m_here;
    TravellingVariant m_packed;
};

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
            return Proxies::QueryInterface(std::shared_ptr(m_remote), id, object);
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
        std::tuple<Travelling<Parameters>...> travelling{Travelling<Parameters>(arguments)...};
        auto work = [&](IUnknown* object) {
            return std::apply(
                [&](auto&... each) {
                    const HRESULT result = (static_cast<Interface*>(object)->*method)(each.AtHome()...);
                    (each.Leave(), ...);
                    return result;
                },
                travelling);
        };
        const HRESULT result = remote->Call(
            [](void* context, IUnknown* object) { return (*static_cast<decltype(work)*>(context))(object); }, &work);
        std::apply([](auto&... each) { (each.Arrive(), ...); }, travelling);
        return result;
    } catch (...) {
        return ResultOfCurrentException();
    }

private:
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
