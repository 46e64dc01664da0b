// AnyObject<Interface> implements any COM interface, so the tests don't need a separate class for each interface. The
// template builds the vtable at run time. A method's slot is its index in the vtable. Each method returns its slot, or
// E_INVALIDARG if it receives an unexpected argument.
#pragma once

#include "platform/ComPtr.h"
#include "platform/Variant.h"

#include <concepts>
#include <cstddef>
#include <typeinfo>
#include <utility>
#include <vector>

// The slot of the first method that the interface itself declares. The slots before it belong to IDispatch.
inline constexpr std::size_t c_firstSlot = 7;

// A test call passes 1 as its first argument, 2 as its second argument and so on, converted to the types of the
// parameters. If parameter n is an output parameter, the method stores c_resultOffset + n in it.
inline constexpr int c_resultOffset = 100;

// Creates, checks and frees the values of type T that are passed in test calls.
template <typename T>
struct Value
{
    static T Create(int number) { return static_cast<T>(number); }
    static bool IsExpected(T value, int number) { return value == static_cast<T>(number); }
    static void Free(T) {}
};

template <>
struct Value<BSTR>
{
    static BSTR Create(int number) { return AllocateBstr(Text(static_cast<std::size_t>(number), u'x')); }
    static bool IsExpected(BSTR text, int number) { return BstrLength(text) == static_cast<std::size_t>(number); }
    static void Free(BSTR text) { FreeBstr(text); }
};

template <>
struct Value<VARIANT>
{
    static VARIANT Create(int number) { return Variant(number).Detach(); }
    static bool IsExpected(const VARIANT& value, int number) { return value.vt == VT_I4 && value.i4 == number; }
    static void Free(const VARIANT& value) { Variant::Adopt(value); }
};

template <typename Interface>
class AnyObject;

template <std::derived_from<IUnknown> Interface>
struct Value<Interface*>
{
    static Interface* Create(int)
    {
        static AnyObject<Interface> object;
        return object.Get();
    }
    static bool IsExpected(Interface* object, int) { return object != nullptr; }
    static void Free(Interface* object) { ComPtr<Interface>::Adopt(object); }
};

// An argument of a test call. The caller uses SetNumber(), GetForCall() and HasExpectedResult(). The called method uses
// Receive(), which returns false if it receives an unexpected value.
template <typename T>
class Argument
{
public:
    Argument() = default;
    Argument(const Argument&) = delete;
    ~Argument() { Value<T>::Free(m_value); }

    void SetNumber(int number) { m_value = Value<T>::Create(number); }
    T GetForCall() const { return m_value; }
    bool HasExpectedResult() const { return true; }

    static bool Receive(T value, int number) { return Value<T>::IsExpected(value, number); }

private:
    T m_value{};
};

template <>
class Argument<const VARIANT*>
{
public:
    void SetNumber(int number) { m_value = Variant(number); }
    const VARIANT* GetForCall() const { return &m_value.Get(); }
    bool HasExpectedResult() const { return true; }

    static bool Receive(const VARIANT* value, int number) { return Value<VARIANT>::IsExpected(*value, number); }

private:
    Variant m_value;
};

template <typename T>
concept OutputType = !std::is_const_v<T> && !std::same_as<T, char16_t> && !std::derived_from<T, IUnknown>;

template <OutputType T>
class Argument<T*>
{
public:
    Argument() = default;
    Argument(const Argument&) = delete;
    ~Argument() { Value<T>::Free(m_value); }

    void SetNumber(int number) { m_number = number; }
    T* GetForCall() { return &m_value; }
    bool HasExpectedResult() const { return Value<T>::IsExpected(m_value, c_resultOffset + m_number); }

    static bool Receive(T* result, int number)
    {
        *result = Value<T>::Create(c_resultOffset + number);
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
    // `methods` are the interface's own methods, in the order of their slots.
    template <typename... Methods>
    explicit AnyObject(Methods... methods)
    {
        // In a C++ vtable, two entries precede the first function. Sanitizers read the object's type from the second
        // entry.
        m_table = {nullptr, &typeid(Interface), Entry(&QueryInterface), Entry(&AddRefOrRelease),
                   Entry(&AddRefOrRelease)};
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
    static std::uint32_t AddRefOrRelease(AnyObject*) { return 1; } // The object is never destroyed.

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
        bool areCorrect = true;
        ((areCorrect &= Argument<Parameters>::Receive(arguments, ++number)), ...);
        return areCorrect ? static_cast<HRESULT>(slot) : E_INVALIDARG;
    }

    const void* const* m_functions; // Must be the first member, as in every COM object.
    std::vector<const void*> m_table;
};
