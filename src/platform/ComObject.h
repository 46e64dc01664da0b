// Base class of all COM objects:
//
//     class Lamp final : public ComObject<ILamp, ISwitch>
//     {
//         HRESULT TurnOn() override;
//     };
//     ComPtr<Lamp> lamp = MakeObject<Lamp>();
//
// QueryInterface searches the interfaces in the order in which they are listed. An object belongs to the thread that
// created it, and only that thread may use the object. Other threads receive a proxy, either from InterfaceTable or as
// an argument of a call. If the list contains IAgile, all threads may use the object directly, so the class must be
// thread-safe.
#pragma once

#include "platform/ComPtr.h"
#include "platform/ModuleLock.h"

#include <atomic>
#include <cassert>
#include <initializer_list>
#include <thread>
#include <tuple>

// Disconnects an object from its proxies, so that later calls from other threads fail. `interfaces` must contain all
// interfaces of the object. Must be called on the object's own thread.
void DisconnectFromOtherThreads(std::initializer_list<IUnknown*> interfaces);

template <typename... Interfaces>
class ComObject : public Interfaces...
{
public:
    HRESULT QueryInterface(const GUID& id, void** object) final
    {
        CheckThread();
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
        CheckThread();
        const std::uint32_t left = --m_references;
        if (left != 0) return left;
        // Keep one reference while the object is being destroyed. Otherwise code that takes and releases a reference
        // during that time would destroy the object a second time.
        ++m_references;
        DestroyObject();
        return 0;
    }

    // Returns the same pointer as QueryInterface for IUnknown. An object has only one such pointer, so compare it to
    // find out whether two interfaces belong to the same object.
    IUnknown* Identity() { return static_cast<std::tuple_element_t<0, std::tuple<Interfaces...>>*>(this); }

protected:
    ComObject() = default;
    ComObject(const ComObject&) = delete;
    ComObject& operator=(const ComObject&) = delete;
    virtual ~ComObject()
    {
        // There are other references if other threads received proxies while the object was being destroyed. Disconnect
        // these proxies, because their calls would reach the destroyed object.
        if (m_references != 1) DisconnectFromOtherThreads({static_cast<Interfaces*>(this)...});
    }

    // Called by MakeObject after the constructor. If FinishConstruction() throws, MakeObject destroys the object, and
    // the caller of MakeObject receives the exception.
    virtual void FinishConstruction() {}

    // Called before the destructor, so overrides can still use all members of the object. Also called if
    // FinishConstruction() fails.
    virtual void PrepareDestruction() {}

    // Called when the last reference is released. Calls PrepareDestruction() and deletes the object. An override may
    // postpone the destruction, for example with RunAfterServedCalls, but must not hand out new references to the
    // object.
    virtual void DestroyObject()
    {
        PrepareDestruction();
        delete this;
    }

    // Override this function if some interfaces are available only in certain states of the object. QueryInterface
    // fails for an interface while this function returns false for its id.
    virtual bool OffersInterface(const GUID&) const { return true; }

    // Returns the interface that QueryInterface returns for IDispatch. By default, this is the first interface in the
    // list that derives from IDispatch.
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
    static constexpr bool c_isAgile = (std::same_as<Interfaces, IAgile> || ...);

    template <typename T, typename... Arguments>
    friend ComPtr<T> MakeObject(Arguments&&... arguments);

    void CallFinishConstruction() { FinishConstruction(); }

    template <typename Interface>
    void ReturnInterfaceIfMatching(const GUID& id, void** object)
    {
        if (id == Interface::iid && !*object) *object = static_cast<Interface*>(this);
    }

    void CheckThread() const
    {
        assert((c_isAgile || m_thread == std::this_thread::get_id()) && "a COM object was touched on a foreign thread");
    }

    std::atomic<std::uint32_t> m_references = 1;
    std::thread::id m_thread = std::this_thread::get_id();
    ModuleLock m_moduleLock;
};

// Creates an object: calls the constructor, then FinishConstruction(). The caller receives any exception that they
// throw.
template <typename T, typename... Arguments>
ComPtr<T> MakeObject(Arguments&&... arguments)
{
    ComPtr<T> object = ComPtr<T>::Adopt(new T(std::forward<Arguments>(arguments)...));
    object->CallFinishConstruction();
    return object;
}
