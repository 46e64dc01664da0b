// The built-in functions of a method. Those that show a page throw cancel_exception when the user cancels it, when the
// method is aborted, or when its window has gone.
//
// Two threads meet here. The method shows its pages and waits; answers and aborts come from others. An abort, and a
// cancel for a page that is still to be seen though the method has gone on, end the next wait.
#pragma once

#include "DeviceModel/methods/BuiltInPages.h"
#include "platform/Event.h"

#include <mutex>

class CMethodEnvironment;
class IVirtualMemory;

class CBuiltInLibraryBase
{
public:
    using Arguments = std::span<const std::uint32_t>; // For the prompt, see ExpandMessage.

    explicit CBuiltInLibraryBase(const CMethodEnvironment& environment) : m_environment(environment) {}
    CBuiltInLibraryBase(const CBuiltInLibraryBase&) = delete;
    CBuiltInLibraryBase& operator=(const CBuiltInLibraryBase&) = delete;

    struct MethodContext // Of the run.
    {
        Text label{};
        Text progId{};
        IVirtualMemory* store = nullptr;
        ILocalVariableAccess* variables = nullptr;
    };
    void SetMethodContext(MethodContext context) { m_context = std::move(context); }

    void Delay(std::uint32_t seconds, std::u16string_view prompt, Arguments arguments = {});
    void Acknowledge(std::u16string_view prompt, Arguments arguments = {});
    bool GetLocalVarValue(std::u16string_view prompt, Arguments arguments,
                          std::u16string_view variable); // False: refused.

    // Gives a number to a parameter: the device's value and what users see. Integers and enumerations take its whole
    // part, cut to as many low bits as they have. False for a parameter that is no number; an unknown one throws.
    bool ValueAssign(std::uint32_t parameter, double value);
    bool ValueAssignInteger(std::uint32_t parameter, std::int32_t value) { return ValueAssign(parameter, value); }

    // Any thread.
    void OnResponse(std::u16string_view response); // Throws CBaseException if it is no page.
    void Abort() { m_aborted.Set(); }
    bool TakeAbort() { return m_aborted.Wait(std::chrono::milliseconds(0)); } // Whether there was one. Forgets it.

protected:
    ~CBuiltInLibraryBase() = default;

    void RunUIBuiltIn(CBuiltInUIBase& page); // Shows it and waits for the answer.
    const Text& GetLabel() const { return m_context.label; }

private:
    MessageVariables Variables(Arguments arguments) const;
    std::uint32_t Show(const CBuiltInUIBase& page); // Answers the window that gets it.
    void Await(CBuiltInUIBase* page);

    const CMethodEnvironment& m_environment;
    MethodContext m_context;
    Event m_answered{Event::Reset::Automatic};
    Event m_aborted{Event::Reset::Automatic};

    std::mutex m_mutex;                  // Guards the page, and what it gets as an answer.
    CBuiltInUIBase* m_waiting = nullptr; // Null once it is answered.
};
