// Carries one argument of a proxy's call to the object's thread, and a result back to the calling thread. Used by
// Proxy.h.
//
// The primary template passes the value unchanged. Types that cannot simply be copied have a specialization. The
// functions run in this order:
//
//     the constructor    on the calling thread
//     Unmarshal          on the object's thread, before the call
//     MarshalResult      on the object's thread, after the call
//     UnmarshalResult    on the calling thread
//
// Pointers to plain results, such as `int*`, are passed unchanged. The object writes directly to the caller's variable,
// which is safe because the caller waits.
#pragma once

#include "platform/RemoteObject.h"
#include "platform/Variant.h"

#include <concepts>

template <typename T>
class MarshalledArgument
{
public:
    explicit MarshalledArgument(T value) : m_value(value) {}
    T Unmarshal() { return m_value; }
    void MarshalResult() {}
    void UnmarshalResult() {}

private:
    T m_value;
};

// Copies the string. The calling thread keeps handling other calls while it waits, and one of them could free the
// original.
template <>
class MarshalledArgument<BSTR>
{
public:
    explicit MarshalledArgument(BSTR text) : m_text(text ? Bstr(View(text)) : Bstr()) {}
    BSTR Unmarshal() { return m_text.Get(); }
    void MarshalResult() {}
    void UnmarshalResult() {}

private:
    Bstr m_text;
};

template <typename T>
concept ComInterface = std::derived_from<T, IUnknown>;

template <ComInterface T>
class MarshalledArgument<T*>
{
public:
    explicit MarshalledArgument(T* object) : m_remote(object ? RemoteObject::FromObject(object, T::iid) : nullptr) {}
    T* Unmarshal()
    {
        m_unmarshalled = RemoteObject::GetForCurrentThread(m_remote);
        return static_cast<T*>(m_unmarshalled.Get());
    }
    void MarshalResult() { m_unmarshalled = nullptr; }
    void UnmarshalResult() {}

private:
    std::shared_ptr<RemoteObject> m_remote;
    ComPtr<IUnknown> m_unmarshalled;
};

template <ComInterface T>
class MarshalledArgument<T**>
{
public:
    explicit MarshalledArgument(T** result) : m_callerResult(result) {}
    T** Unmarshal() { return m_callerResult ? m_object.Out() : nullptr; }
    void MarshalResult()
    {
        const ComPtr<T> object = std::move(m_object);
        if (object) m_remote = RemoteObject::FromObject(object.Get(), T::iid);
    }
    void UnmarshalResult()
    {
        if (m_callerResult) *m_callerResult = static_cast<T*>(RemoteObject::GetForCurrentThread(m_remote).Detach());
    }

private:
    T** m_callerResult;
    ComPtr<T> m_object;
    std::shared_ptr<RemoteObject> m_remote;
};

// A copy of a VARIANT that can be passed to another thread. If the VARIANT contains an interface, Unmarshal returns
// the object itself on the object's own thread, and a proxy on other threads.
class MarshalledVariant
{
public:
    MarshalledVariant() = default;
    explicit MarshalledVariant(const VARIANT& value);
    Variant Unmarshal() const;

private:
    Variant m_value; // For an object, holds only the type. m_remote refers to the object.
    std::shared_ptr<RemoteObject> m_remote;
};

template <>
class MarshalledArgument<VARIANT>
{
public:
    explicit MarshalledArgument(const VARIANT& value) : m_marshalled(value) {}
    VARIANT Unmarshal()
    {
        m_unmarshalled = m_marshalled.Unmarshal();
        return m_unmarshalled.Get();
    }
    void MarshalResult() { m_unmarshalled = {}; }
    void UnmarshalResult() {}

private:
    MarshalledVariant m_marshalled;
    Variant m_unmarshalled;
};

template <>
class MarshalledArgument<const VARIANT*>
{
public:
    explicit MarshalledArgument(const VARIANT* value)
        : m_isNullPointer(!value),
          m_marshalled(value ? *value : VARIANT{})
    {
    }
    const VARIANT* Unmarshal()
    {
        m_unmarshalled = m_marshalled.Unmarshal();
        return m_isNullPointer ? nullptr : &m_unmarshalled.Get();
    }
    void MarshalResult() { m_unmarshalled = {}; }
    void UnmarshalResult() {}

private:
    bool m_isNullPointer;
    MarshalledVariant m_marshalled;
    Variant m_unmarshalled;
};

template <>
class MarshalledArgument<VARIANT*>
{
public:
    explicit MarshalledArgument(VARIANT* result) : m_callerResult(result) {}
    VARIANT* Unmarshal() { return m_callerResult ? m_unmarshalled.Out() : nullptr; }
    void MarshalResult()
    {
        const Variant result = std::exchange(m_unmarshalled, {});
        m_marshalled = MarshalledVariant(result);
    }
    void UnmarshalResult()
    {
        if (m_callerResult) *m_callerResult = m_marshalled.Unmarshal().Detach();
    }

private:
    VARIANT* m_callerResult;
    Variant m_unmarshalled;
    MarshalledVariant m_marshalled;
};
