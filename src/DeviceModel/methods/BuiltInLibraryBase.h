// The built-in functions that a device method can call, for example to show a page to the user. Functions that show a
// page throw cancel_exception if the user cancels the page, if the method is aborted, or if the user interface has been
// closed.
//
// These functions run on the method's thread, which waits for the user. Other threads pass on the user's responses, and
// can abort the method. If the method is not waiting when it is aborted, the next function that shows a page throws
// cancel_exception. This also happens if the user clicks Cancel on an old page, after the method has continued.
#pragma once

#include "DeviceModel/methods/BuiltInPages.h"
#include "platform/Event.h"

#include <mutex>

class CMethodEnvironment;
class IVirtualMemory;

class CBuiltInLibraryBase
{
public:
    using ArgumentIds = std::span<const std::uint32_t>; // Ids of parameters to insert into a prompt. See ExpandMessage.

    explicit CBuiltInLibraryBase(const CMethodEnvironment& environment) : m_environment(environment) {}
    CBuiltInLibraryBase(const CBuiltInLibraryBase&) = delete;
    CBuiltInLibraryBase& operator=(const CBuiltInLibraryBase&) = delete;

    struct MethodContext // Set at the start of each run of the method.
    {
        Text label{};
        Text progId{};
        IVirtualMemory* store = nullptr;
        ILocalVariableAccess* variables = nullptr;
    };
    void SetMethodContext(MethodContext context) { m_methodContext = std::move(context); }

    void Delay(std::uint32_t seconds, std::u16string_view prompt, ArgumentIds arguments = {});
    void Acknowledge(std::u16string_view prompt, ArgumentIds arguments = {});

    // Asks the user to enter a value, and stores it in a local variable of the method. Returns false if the value is
    // invalid or the variable does not exist.
    bool GetLocalVarValue(std::u16string_view prompt, ArgumentIds arguments, std::u16string_view variableName);

    // Assign a number to a parameter. The new value counts as applied, so the user does not need to confirm it. For
    // integer and enumeration parameters, the fraction is dropped and the rest is truncated to the parameter's size.
    //
    // Return false if the parameter is not numeric. Throw an exception if the parameter does not exist.
    bool ValueAssign(std::uint32_t parameter, double value);
    bool ValueAssignInteger(std::uint32_t parameter, std::int32_t value) { return ValueAssign(parameter, value); }

    // The functions below are thread-safe. OnResponse must be called when the user has responded to a page. It throws
    // CBaseException if `response` is not valid XML.
    void OnResponse(std::u16string_view response);
    void Abort() { m_abortRequested.Set(); }

    // Returns true if an abort has been requested, and clears the request.
    bool ConsumeAbortRequest() { return m_abortRequested.Wait(std::chrono::milliseconds(0)); }

protected:
    ~CBuiltInLibraryBase() = default;

    void RunUIBuiltIn(CBuiltInUIBase& page); // Shows the page and waits for the user's response.
    const Text& GetMethodLabel() const { return m_methodContext.label; }

private:
    MessageVariables GetMessageVariables(ArgumentIds arguments) const;

    // Returns the id of the user interface that shows the page (see CMethodEnvironment::FindUserInterface).
    std::uint32_t ShowPage(const CBuiltInUIBase& page);
    void SetUnansweredPage(CBuiltInUIBase* page);

    const CMethodEnvironment& m_environment;
    MethodContext m_methodContext;
    Event m_responseReceived{Event::Reset::Automatic};
    Event m_abortRequested{Event::Reset::Automatic};

    std::mutex m_mutex;                         // Guards m_unansweredPage and the response that is stored in the page.
    CBuiltInUIBase* m_unansweredPage = nullptr; // The page to which the user has not responded yet, or null.
};
