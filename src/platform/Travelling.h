// For Proxy.h: arguments on their way to another thread and back.
//
// What a type needs beyond its plain value stands in a specialization: the constructor runs on the calling thread,
// AtHome and Leave before and after the call on the object's thread, and Arrive on the calling thread again. Results
// are written straight into the caller's variables, which wait with it.
#pragma once

#include "platform/RemoteObject.h"
#include "platform/Variant.h"

#include <concepts>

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
        const ComPtr<T> object = std::move(m_object);
        if (object) m_remote = RemoteObject::Of(object.Get(), T::iid);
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
    TravellingVariant() = default;
    explicit TravellingVariant(const VARIANT& value);
    Variant Unpack() const;

private:
    Variant m_value; // Of an interface only the kind.
    std::shared_ptr<RemoteObject> m_remote;
};

template <>
class Travelling<VARIANT>
{
public:
    explicit Travelling(const VARIANT& value) : m_packed(value) {}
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
    explicit Travelling(const VARIANT* value) : m_isNull(!value), m_packed(value ? *value : VARIANT{}) {}
    const VARIANT* AtHome()
    {
        m_here = m_packed.Unpack();
        return m_isNull ? nullptr : &m_here.Get();
    }
    void Leave() { m_here = {}; }
    void Arrive() {}

private:
    bool m_isNull;
    TravellingVariant m_packed;
    Variant m_here;
};

template <>
class Travelling<VARIANT*>
{
public:
    explicit Travelling(VARIANT* result) : m_result(result) {}
    VARIANT* AtHome() { return m_result ? m_here.Out() : nullptr; }
    void Leave()
    {
        const Variant here = std::exchange(m_here, {});
        m_packed = TravellingVariant(here);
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
