// An object for any interface, without a separate class for each one. A COM object begins with a pointer to a table of
// functions, and this template fills the table. Each method returns the number of its slot if its arguments have
// arrived correctly, and E_INVALIDARG otherwise.
#pragma once

#include "platform/ComPtr.h"
#include "platform/Variant.h"

#include <concepts>
#include <cstddef>
#include <typeinfo>
#include <utility>
#include <vector>

// The first slot after those of IDispatch.
inline constexpr std::size_t c_firstSlot = 7;

// A call passes 1, 2, 3... as its arguments, each converted to the type of the parameter. If parameter n is an output
// parameter, it returns c_result + n.
inline constexpr int c_result = 100;

template <typename T>
struct Value
{
    static T Make(int number) { return static_cast<T>(number); }
    static bool Is(T value, int number) { return value == static_cast<T>(number); }
    static void Free(T) {}
};

template <>
struct Value<BSTR>
{
    static BSTR Make(int number) { return AllocateBstr(Text(static_cast<std::size_t>(number), u'x')); }
    static bool Is(BSTR text, int number) { return BstrLength(text) == static_cast<std::size_t>(number); }
    static void Free(BSTR text) { FreeBstr(text); }
};

template <>
struct Value<VARIANT>
{
    static VARIANT Make(int number) { return Variant(number).Detach(); }
    static bool Is(const VARIANT& value, int number) { return value.vt == VT_I4 && value.i4 == number; }
    static void Free(const VARIANT& value) { Variant::Adopt(value); }
};

template <typename Interface>
class AnyObject;

template <std::derived_from<IUnknown> Interface>
struct Value<Interface*>
{
    static Interface* Make(int)
    {
        static AnyObject<Interface> object;
        return object.Get();
    }
    static bool Is(Interface* object, int) { return object != nullptr; }
    static void Free(Interface* object) { ComPtr<Interface>::Adopt(object); }
};

// One argument of type T. Creates the value that the caller passes, and checks what the method receives and returns.
template <typename T>
class Argument
{
public:
    Argument() = default;
    Argument(const Argument&) = delete;
    ~Argument() { Value<T>::Free(m_value); }

    void Fill(int number) { m_value = Value<T>::Make(number); }
    T Pass() const { return m_value; }
    bool HasResult() const { return true; }

    static bool Arrive(T value, int number) { return Value<T>::Is(value, number); }

private:
    T m_value{};
};

template <>
class Argument<const VARIANT*>
{
public:
    void Fill(int number) { m_value = Variant(number); }
    const VARIANT* Pass() const { return &m_value.Get(); }
    bool HasResult() const { return true; }

    static bool Arrive(const VARIANT* value, int number) { return Value<VARIANT>::Is(*value, number); }

private:
    Variant m_value;
};

template <typename T>
concept Result = !std::is_const_v<T> && !std::same_as<T, char16_t> && !std::derived_from<T, IUnknown>;

template <Result T>
class Argument<T*>
{
public:
    Argument() = default;
    Argument(const Argument&) = delete;
    ~Argument() { Value<T>::Free(m_value); }

    void Fill(int number) { m_number = number; }
    T* Pass() { return &m_value; }
    bool HasResult() const { return Value<T>::Is(m_value, c_result + m_number); }

    static bool Arrive(T* result, int number)
    {
        *result = Value<T>::Make(c_result + number);
        return true;
    }

private:
    int m_number = 0;
    T m_value{};
};

template <typename Interface>
class AnyObject
{
public:
    // Expects the interface's own methods in the order of their slots.
    template <typename... Methods>
    explicit AnyObject(Methods... methods)
    {
        // The sanitizers read the type of the object from the entries before the table.
        m_table = {nullptr, &typeid(Interface), Entry(&QueryInterface), Entry(&CountReference), Entry(&CountReference)};
        m_functions = m_table.data() + 2;
        m_table.resize(2 + c_firstSlot);
        AddMethods(std::index_sequence_for<Methods...>(), methods...);
        m_functions = m_table.data() + 2;
    }
    AnyObject(const AnyObject&) = delete;

    Interface* Get() { return reinterpret_cast<Interface*>(this); }

private:
    template <typename Function>
    static const void* Entry(Function* function)
    {
        return reinterpret_cast<const void*>(function);
    }

    static HRESULT QueryInterface(AnyObject* self, const GUID& id, void** object)
    {
        *object = id == Interface::iid || id == IUnknown::iid ? self : nullptr;
        return *object ? S_OK : E_NOINTERFACE;
    }
    static std::uint32_t CountReference(AnyObject*) { return 1; } // The object is never destroyed.

    template <std::size_t... index, typename... Methods>
    void AddMethods(std::index_sequence<index...>, Methods... methods)
    {
        (m_table.push_back(MethodFor<c_firstSlot + index>(methods)), ...);
    }

    template <std::size_t slot, typename... Parameters>
    static const void* MethodFor(HRESULT (Interface::*)(Parameters...))
    {
        return Entry(&Method<slot, Parameters...>);
    }

    template <std::size_t slot, typename... Parameters>
    static HRESULT Method(AnyObject*, Parameters... arguments)
    {
        int number = 0;
        bool haveArrived = true;
        ((haveArrived &= Argument<Parameters>::Arrive(arguments, ++number)), ...);
        return haveArrived ? static_cast<HRESULT>(slot) : E_INVALIDARG;
    }

    const void* const* m_functions; // Must be the first member, as in every COM object.
    std::vector<const void*> m_table;
};
