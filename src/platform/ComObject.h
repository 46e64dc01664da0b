// Makes a class a COM object:
//
//     class Lamp final : public ComObject<ILamp, ISwitch>
//     {
//         HRESULT TurnOn() override;
//     };
//     ComPtr<Lamp> lamp = MakeObject<Lamp>();
//
// Interfaces are searched in the order of the list. An object lives on the thread that made it and is touched there
// only; another thread gets a proxy, through InterfaceTable or as an argument of a call. With IAgile in its list it
// lives nowhere and guards itself.
#pragma once

#include "platform/ComPtr.h"
#include "platform/ModuleLock.h"

#include <atomic>
#include <cassert>
#include <initializer_list>
#include <thread>
#include <tuple>

// Calls that other threads make to this object fail from now on. Called by the object's own thread.
void DisconnectFromThreads(std::initializer_list<IUnknown*> interfaces);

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
            *object = DispatchPart();
        else if (Offers(id))
            (Answer<Interfaces>(id, object), ...);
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
        ++m_references; // Its own: references taken and dropped from here on do not end the object again.
        Finish();
        return 0;
    }

    // The one pointer that stands for the object, whatever interfaces it has.
    IUnknown* Identity() { return static_cast<std::tuple_element_t<0, std::tuple<Interfaces...>>*>(this); }

protected:
    ComObject() = default;
    ComObject(const ComObject&) = delete;
    ComObject& operator=(const ComObject&) = delete;
    virtual ~ComObject()
    {
        // Whoever was given the object while it ended must not find it any more.
        if (m_references != 1) DisconnectFromThreads({static_cast<Interfaces*>(this)...});
    }

    // The second step of the creation. If it throws, the object ends and its creation fails.
    virtual void Start() {}

    // The last step before the destructor, while the object is still whole. Runs after a failed start, too.
    virtual void End() {}

    // After the last release: End and the destructor. An object whose end waits for other threads may do it later, but
    // hands out no reference any more.
    virtual void Finish()
    {
        End();
        delete this;
    }

    // An interface of the list that depends on the object's state is offered only while this says so.
    virtual bool Offers(const GUID&) const { return true; }

    // The interface that answers for IDispatch: the first of the list that can, unless the class names another.
    virtual IDispatch* DispatchPart()
    {
        IDispatch* part = nullptr;
        const auto look = [&]<typename Interface>(Interface* candidate) {
            if constexpr (std::derived_from<Interface, IDispatch>) {
                if (!part) part = candidate;
            }
        };
        (look(static_cast<Interfaces*>(this)), ...);
        return part;
    }

private:
    static constexpr bool c_isAgile = (std::same_as<Interfaces, IAgile> || ...);

    template <typename T, typename... Arguments>
    friend ComPtr<T> MakeObject(Arguments&&... arguments);

    void Begin() { Start(); }

    template <typename Interface>
    void Answer(const GUID& id, void** object)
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

// Creates an object in two steps, its constructor and Start. Throws what either throws.
template <typename T, typename... Arguments>
ComPtr<T> MakeObject(Arguments&&... arguments)
{
    ComPtr<T> object = ComPtr<T>::Adopt(new T(std::forward<Arguments>(arguments)...));
    object->Begin();
    return object;
}
