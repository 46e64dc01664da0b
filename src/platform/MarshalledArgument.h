// Passes an argument of a COM call to the object's thread. Output arguments are passed back.
#pragma once

#include "platform/RemoteObject.h"
#include "platform/Variant.h"

#include <concepts>

// For plain values and pointers such as `int*`. Pointers stay valid, because the calling thread waits for the result.
template <typename T>
class MarshalledArgument
{
public:
    explicit MarshalledArgument(T value) : m_value(value) {} // On the calling thread.
    T Unmarshal() { return m_value; }                        // On the object's thread, before the call.
    void MarshalResult() {}                                  // On the object's thread, after the call.
    void UnmarshalResult() {}                                // On the calling thread, after the call.

private:
    T m_value;
};

// Copies the string. While the calling thread waits for the result, it may handle another call that frees the original.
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

// A copy of a VARIANT that can be passed to another thread.
class MarshalledVariant
{
public:
    MarshalledVariant() = default;
    explicit MarshalledVariant(const VARIANT& value);

    Variant Unmarshal() const; // Returns a proxy if the value is a COM object of another thread.

private:
    // If the value is a COM object, m_value contains only the type, and m_remote refers to the object.
    Variant m_value;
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
