// Shares a COM object.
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
    ComPtr(T* object) : m_object(object) // Adds a reference of its own.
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

    // Takes over a reference that the caller would have had to release.
    static ComPtr Adopt(T* object)
    {
        ComPtr owner;
        owner.m_object = object;
        return owner;
    }

    // The same object by another of its interfaces: null if it lacks it or if there is no object. Throws ComError for
    // every other failure.
    template <typename U>
    ComPtr<U> As() const
    {
        if (!m_object) return {};
        void* other = nullptr;
        const HRESULT result = m_object->QueryInterface(U::iid, &other);
        if (result == E_NOINTERFACE) return {};
        Check(result);
        return ComPtr<U>::Adopt(static_cast<U*>(other));
    }

    // Using a null pointer throws ComError(E_POINTER).
    T* operator->() const
    {
        if (!m_object) throw ComError(E_POINTER);
        return m_object;
    }
    T& operator*() const { return *operator->(); }

    T* Get() const { return m_object; } // As an argument of a call; may be null.
    explicit operator bool() const { return m_object != nullptr; }
    friend bool operator==(const ComPtr& left, const ComPtr& right) { return left.m_object == right.m_object; }

    // For a result: lets go of what was there, the callee fills it.
    T** Out()
    {
        *this = nullptr;
        return &m_object;
    }

    // Hands the reference to a caller who releases it.
    T* Detach() { return std::exchange(m_object, nullptr); }

private:
    T* m_object = nullptr;
};
