// FakeObject<Interface> implements any COM interface, so the tests don't need a class for each one. It builds the
// vtable at run time.
#pragma once

#include "platform/ComPtr.h"
#include "platform/Variant.h"

#include <concepts>
#include <cstddef>
#include <typeinfo>
#include <utility>
#include <vector>

// The vtable index (slot) of the first method that the interface itself declares. The lower slots belong to IDispatch.
inline constexpr std::size_t c_firstOwnMethodSlot = 7;

// The tests pass the arguments 1, 2, 3 and so on to each method. If parameter n is an output, the method sets it to
// c_outputOffset + n.
inline constexpr int c_outputOffset = 100;

// Creates, checks and frees argument values of type T.
template <typename T>
struct TestValue
{
    static T Create(int number) { return static_cast<T>(number); }
    static bool IsExpected(T value, int number) { return value == static_cast<T>(number); }
    static void Free(T) {}
};

template <>
struct TestValue<BSTR>
{
    static BSTR Create(int number) { return AllocateBstr(Text(static_cast<std::size_t>(number), u'x')); }
    static bool IsExpected(BSTR text, int number) { return BstrLength(text) == static_cast<std::size_t>(number); }
    static void Free(BSTR text) { FreeBstr(text); }
};

template <>
struct TestValue<VARIANT>
{
    static VARIANT Create(int number) { return Variant(number).Detach(); }
    static bool IsExpected(const VARIANT& value, int number) { return value.vt == VT_I4 && value.i4 == number; }
    static void Free(const VARIANT& value) { Variant::Adopt(value); }
};

template <typename Interface>
class FakeObject;

template <std::derived_from<IUnknown> Interface>
struct TestValue<Interface*>
{
    static Interface* Create(int)
    {
        static FakeObject<Interface> object;
        return object.Get();
    }
    static bool IsExpected(Interface* object, int) { return object != nullptr; }
    static void Free(Interface* object) { ComPtr<Interface>::Adopt(object); }
};

// An argument that a test passes to a method of a FakeObject. The method checks the inputs that it receives, and the
// test checks the outputs that it gets back.
template <typename T>
class TestArgument
{
public:
    TestArgument() = default;
    TestArgument(const TestArgument&) = delete;
    ~TestArgument() { TestValue<T>::Free(m_value); }

    void SetNumber(int number) { m_value = TestValue<T>::Create(number); }
    T GetForCall() const { return m_value; }
    bool HasExpectedOutput() const { return true; }

    // Returns whether `value` is the expected input. Outputs are handled by TestArgument<T*> below, which writes the
    // output value to the pointer.
    static bool CheckInputOrSetOutput(T value, int number) { return TestValue<T>::IsExpected(value, number); }

private:
    T m_value{};
};

template <>
class TestArgument<const VARIANT*>
{
public:
    void SetNumber(int number) { m_value = Variant(number); }
    const VARIANT* GetForCall() const { return &m_value.Get(); }
    bool HasExpectedOutput() const { return true; }

    static bool CheckInputOrSetOutput(const VARIANT* value, int number)
    {
        return TestValue<VARIANT>::IsExpected(*value, number);
    }

private:
    Variant m_value;
};

template <typename T>
concept OutputType = !std::is_const_v<T> && !std::same_as<T, char16_t> && !std::derived_from<T, IUnknown>;

template <OutputType T>
class TestArgument<T*>
{
public:
    TestArgument() = default;
    TestArgument(const TestArgument&) = delete;
    ~TestArgument() { TestValue<T>::Free(m_value); }

    void SetNumber(int number) { m_number = number; }
    T* GetForCall() { return &m_value; }
    bool HasExpectedOutput() const { return TestValue<T>::IsExpected(m_value, c_outputOffset + m_number); }

    static bool CheckInputOrSetOutput(T* result, int number)
    {
        *result = TestValue<T>::Create(c_outputOffset + number);
        return true;
    }

private:
    int m_number = 0;
    T m_value{};
};

// Each method returns its vtable index, or E_INVALIDARG if it receives an unexpected argument.
template <typename Interface>
class FakeObject
{
public:
    // `methods` are the methods that the interface adds to IDispatch, in vtable order.
    template <typename... Methods>
    explicit FakeObject(Methods... methods)
    {
        // In a C++ vtable, two entries precede the first function. Sanitizers read the object's type from the second
        // entry.
        m_vtable = {nullptr, &typeid(Interface), ToVtableEntry(&QueryInterface), ToVtableEntry(&AddRefOrRelease),
                    ToVtableEntry(&AddRefOrRelease)};
        m_functions = m_vtable.data() + 2;
        m_vtable.resize(2 + c_firstOwnMethodSlot);
        AddMethods(std::index_sequence_for<Methods...>(), methods...);
        m_functions = m_vtable.data() + 2;
    }
    FakeObject(const FakeObject&) = delete;

    Interface* Get() { return reinterpret_cast<Interface*>(this); }

private:
    template <typename Function>
    static const void* ToVtableEntry(Function* function)
    {
        return reinterpret_cast<const void*>(function);
    }

    static HRESULT QueryInterface(FakeObject* self, const GUID& id, void** object)
    {
        *object = id == Interface::iid || id == IUnknown::iid ? self : nullptr;
        return *object ? S_OK : E_NOINTERFACE;
    }
    static std::uint32_t AddRefOrRelease(FakeObject*) { return 1; } // The object is never destroyed.

    template <std::size_t... index, typename... Methods>
    void AddMethods(std::index_sequence<index...>, Methods... methods)
    {
        (m_vtable.push_back(VtableEntryFor<c_firstOwnMethodSlot + index>(methods)), ...);
    }

    template <std::size_t slot, typename... Parameters>
    static const void* VtableEntryFor(HRESULT (Interface::*)(Parameters...))
    {
        return ToVtableEntry(&MethodInSlot<slot, Parameters...>);
    }

    template <std::size_t slot, typename... Parameters>
    static HRESULT MethodInSlot(FakeObject*, Parameters... arguments)
    {
        int number = 0;
        bool areCorrect = true;
        ((areCorrect &= TestArgument<Parameters>::CheckInputOrSetOutput(arguments, ++number)), ...);
        return areCorrect ? static_cast<HRESULT>(slot) : E_INVALIDARG;
    }

    const void* const* m_functions; // Must be the first member, as in every COM object.
    std::vector<const void*> m_vtable;
};
