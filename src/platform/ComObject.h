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

// Makes later calls through an object's proxies fail. `interfaces` must contain every interface of the object, because
// each can have its own proxies.
void DisconnectProxies(std::initializer_list<IUnknown*> interfaces); // Must be called on the object's thread.

// A COM object belongs to the thread that created it. Other threads must use a proxy, unless `Interfaces` contains
// IAgileObject.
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
        // A destructor may create and release temporary references. The extra reference keeps the count from reaching
        // zero again, which would destroy the object twice.
        ++m_references;
        DestroyObject();
        return 0;
    }

    // QueryInterface returns this pointer for IUnknown. Compare it to find out whether two interfaces belong to the
    // same object.
    IUnknown* Identity() { return static_cast<std::tuple_element_t<0, std::tuple<Interfaces...>>*>(this); }

protected:
    ComObject() = default;
    ComObject(const ComObject&) = delete;
    ComObject& operator=(const ComObject&) = delete;
    virtual ~ComObject()
    {
        // Any remaining reference belongs to a proxy that was created while the object was being destroyed. Disconnect
        // the proxy, so that later calls fail instead of reaching a deleted object.
        if (m_references != 1) DisconnectProxies({static_cast<Interfaces*>(this)...});
    }

    // Called by MakeObject after the constructor. If FinishConstruction() throws, MakeObject destroys the object, and
    // the caller of MakeObject receives the exception.
    virtual void FinishConstruction() {}

    // Called before the destructor, so overrides can still use all members. Called even if FinishConstruction() fails.
    virtual void PrepareDestruction() {}

    // Called when the last reference is released. An override may delay the destruction but not prevent it: references
    // added after this call do not keep the object alive.
    virtual void DestroyObject()
    {
        PrepareDestruction();
        delete this;
    }

    // Override this to hide an interface from QueryInterface, for example if this object does not support it.
    virtual bool OffersInterface(const GUID& /*interfaceId*/) const { return true; }

    // Returns the pointer that QueryInterface returns for IDispatch. By default, uses the first of `Interfaces` that
    // derives from IDispatch.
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

// Creates an object and calls FinishConstruction(), which `new` would not do.
template <typename T, typename... Arguments>
ComPtr<T> MakeObject(Arguments&&... arguments)
{
    ComPtr<T> object = ComPtr<T>::Adopt(new T(std::forward<Arguments>(arguments)...));
    object->CallFinishConstruction();
    return object;
}
