// Base class of all COM objects:
//
//     class Lamp final : public ComObject<ILamp, ISwitch>
//     {
//         HRESULT TurnOn() override;
//     };
//     ComPtr<Lamp> lamp = MakeObject<Lamp>();
#pragma once

#include "platform/ComPtr.h"
#include "platform/ModuleLock.h"

#include <atomic>
#include <cassert>
#include <initializer_list>
#include <thread>
#include <tuple>

// Disconnects an object from its proxies, so that all calls through these proxies fail. `interfaces` must contain every
// interface of the object. Must be called on the object's thread.
void DisconnectProxies(std::initializer_list<IUnknown*> interfaces);

// Only the thread that created a COM object may call it directly, unless `Interfaces` contains IAgileObject.
template <typename... Interfaces>
class ComObject : public Interfaces...
{
public:
    HRESULT QueryInterface(const GUID& id, void** object) final
    {
        AssertOwnThread();
        if (!object) return E_POINTER;
        *object = nullptr;
        if (id == IUnknown::iid)
            *object = Identity();
        else if (id == IDispatch::iid)
            *object = DispatchInterface();
        else if (OffersInterface(id))
            (ReturnInterfaceIfMatching<Interfaces>(id, object), ...);
        if (!*object) return E_NOINTERFACE;
        AddRef();
        return S_OK;
    }

    std::uint32_t AddRef() final { return ++m_references; }

    std::uint32_t Release() final
    {
        AssertOwnThread();
        const std::uint32_t left = --m_references;
        if (left != 0) return left;
        // The destructor may add and release references. Keep one reference, so that the object is not destroyed twice.
        ++m_references;
        DestroyObject();
        return 0;
    }

    // Returns the object's IUnknown, which is the same for all interfaces of the object.
    IUnknown* Identity() { return static_cast<std::tuple_element_t<0, std::tuple<Interfaces...>>*>(this); }

protected:
    ComObject() = default;
    ComObject(const ComObject&) = delete;
    ComObject& operator=(const ComObject&) = delete;
    virtual ~ComObject()
    {
        // If other references remain, another thread may have a proxy for this object. Make that thread's calls fail,
        // so that they do not reach a deleted object.
        if (m_references != 1) DisconnectProxies({static_cast<Interfaces*>(this)...});
    }

    // Called by MakeObject() after the constructor. May throw.
    virtual void FinishConstruction() {}

    // Called just before the destructor, even if FinishConstruction() has thrown an exception.
    virtual void PrepareDestruction() {}

    // Called when the last reference is released. An override may delay the destruction, but must not cancel it, even
    // if there are new references.
    virtual void DestroyObject()
    {
        PrepareDestruction();
        delete this;
    }

    // Override this function if some objects of the class do not support all of its interfaces.
    virtual bool OffersInterface(const GUID& /*interfaceId*/) const { return true; }

    // By default, returns the first interface that derives from IDispatch.
    virtual IDispatch* DispatchInterface()
    {
        IDispatch* found = nullptr;
        const auto visit = [&]<typename Interface>(Interface* candidate) {
            if constexpr (std::derived_from<Interface, IDispatch>) {
                if (!found) found = candidate;
            }
        };
        (visit(static_cast<Interfaces*>(this)), ...);
        return found;
    }

private:
    static constexpr bool c_isAgile = (std::same_as<Interfaces, IAgileObject> || ...);

    template <typename T, typename... Arguments>
    friend ComPtr<T> MakeObject(Arguments&&... arguments);

    void CallFinishConstruction() { FinishConstruction(); }

    template <typename Interface>
    void ReturnInterfaceIfMatching(const GUID& id, void** object)
    {
        if (id == Interface::iid && !*object) *object = static_cast<Interface*>(this);
    }

    void AssertOwnThread() const
    {
        assert((c_isAgile || m_thread == std::this_thread::get_id()) && "a COM object was touched on a foreign thread");
    }

    std::atomic<std::uint32_t> m_references = 1;
    std::thread::id m_thread = std::this_thread::get_id();
    ModuleLock m_moduleLock;
};

// Use this instead of `new`, which does not call FinishConstruction().
template <typename T, typename... Arguments>
ComPtr<T> MakeObject(Arguments&&... arguments)
{
    ComPtr<T> object = ComPtr<T>::Adopt(new T(std::forward<Arguments>(arguments)...));
    object->CallFinishConstruction();
    return object;
}
