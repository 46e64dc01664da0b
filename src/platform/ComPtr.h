// A smart pointer that holds a reference to a COM object.
#pragma once

#include "platform/ComError.h"
#include "platform/Unknown.h"

#include <concepts>
#include <cstddef>
#include <utility>

template <typename T>
class ComPtr
{
public:
    ComPtr() = default;
    ComPtr(std::nullptr_t) {}
    ComPtr(T* object) : m_object(object) // Adds a reference.
    {
        if (m_object) m_object->AddRef();
    }
    ComPtr(const ComPtr& other) : ComPtr(other.m_object) {}
    ComPtr(ComPtr&& other) noexcept : m_object(std::exchange(other.m_object, nullptr)) {}
    template <typename U>
    requires std::convertible_to<U*, T*> ComPtr(const ComPtr<U>& other) : ComPtr(other.Get()) {}
    ComPtr& operator=(ComPtr other) noexcept
    {
        std::swap(m_object, other.m_object);
        return *this;
    }
    ~ComPtr()
    {
        if (T* object = std::exchange(m_object, nullptr)) object->Release();
    }

    // Takes ownership of a reference that the caller already holds, without adding another one.
    static ComPtr Adopt(T* object)
    {
        ComPtr owner;
        owner.m_object = object;
        return owner;
    }

    // Returns null if the object does not support the interface U. Throws ComError for other errors.
    template <typename U>
    ComPtr<U> As() const
    {
        if (!m_object) return {};
        void* other = nullptr;
        const HRESULT result = m_object->QueryInterface(U::iid, &other);
        if (result == E_NOINTERFACE) return {};
        ThrowIfFailed(result);
        return ComPtr<U>::Adopt(static_cast<U*>(other));
    }

    T* operator->() const
    {
        if (!m_object) throw ComError(E_POINTER);
        return m_object;
    }
    T& operator*() const { return *operator->(); }

    // Returns the raw pointer, which may be null, without adding a reference.
    T* Get() const { return m_object; }
    explicit operator bool() const { return m_object != nullptr; }
    friend bool operator==(const ComPtr& left, const ComPtr& right) { return left.m_object == right.m_object; }

    // For output parameters. Releases the current object first.
    T** Out()
    {
        *this = nullptr;
        return &m_object;
    }

    // Gives up ownership, so the caller must release the object.
    T* Detach() { return std::exchange(m_object, nullptr); }

private:
    T* m_object = nullptr;
};
