// The built-in functions that a method can call. Functions that show a page throw cancel_exception if the user cancels
// the page, if the method is aborted, or if the user interface is closed.
//
// The method's thread shows the pages and waits for the user. Other threads deliver the user's responses and request
// aborts. If an abort is requested while the method is not waiting, the next function that shows a page throws. The
// same happens if the user cancels a page that is still visible although the method has already continued.
#pragma once

#include "DeviceModel/methods/BuiltInPages.h"
#include "platform/Event.h"

#include <mutex>

class CMethodEnvironment;
class IVirtualMemory;

class CBuiltInLibraryBase
{
public:
    using Arguments = std::span<const std::uint32_t>; // The parameters that a prompt refers to. See ExpandMessage.

    explicit CBuiltInLibraryBase(const CMethodEnvironment& environment) : m_environment(environment) {}
    CBuiltInLibraryBase(const CBuiltInLibraryBase&) = delete;
    CBuiltInLibraryBase& operator=(const CBuiltInLibraryBase&) = delete;

    struct MethodContext // Valid for one run of the method.
    {
        Text label{};
        Text progId{};
        IVirtualMemory* store = nullptr;
        ILocalVariableAccess* variables = nullptr;
    };
    void SetMethodContext(MethodContext context) { m_context = std::move(context); }

    void Delay(std::uint32_t seconds, std::u16string_view prompt, Arguments arguments = {});
    void Acknowledge(std::u16string_view prompt, Arguments arguments = {});

    // Asks the user for the value of a local variable. Returns false if the variable rejects the value or does not
    // exist.
    bool GetLocalVarValue(std::u16string_view prompt, Arguments arguments, std::u16string_view variable);

    // Assign a number to a parameter. Change both the applied value and the value that the user sees. Integer and
    // enumeration parameters receive only the integral part, truncated to the size of the parameter. Return false if
    // the parameter is not numeric. Throw an exception if the parameter does not exist.
    bool ValueAssign(std::uint32_t parameter, double value);
    bool ValueAssignInteger(std::uint32_t parameter, std::int32_t value) { return ValueAssign(parameter, value); }

    // Must be called when the user has responded to a page. Throws CBaseException if `response` is not valid XML.
    //
    // OnResponse, Abort and ConsumeAbortRequest are thread-safe.
    void OnResponse(std::u16string_view response);
    void Abort() { m_aborted.Set(); }

    // Returns whether an abort has been requested, and clears the request.
    bool ConsumeAbortRequest() { return m_aborted.Wait(std::chrono::milliseconds(0)); }

protected:
    ~CBuiltInLibraryBase() = default;

    void RunUIBuiltIn(CBuiltInUIBase& page); // Shows the page and waits for the user's response.
    const Text& GetLabel() const { return m_context.label; }

private:
    MessageVariables GetMessageVariables(Arguments arguments) const;

    // Returns the id of the user interface that shows the page. See CMethodEnvironment::FindUserInterface.
    std::uint32_t ShowPage(const CBuiltInUIBase& page);
    void SetWaitingPage(CBuiltInUIBase* page);

    const CMethodEnvironment& m_environment;
    MethodContext m_context;
    Event m_answered{Event::Reset::Automatic};
    Event m_aborted{Event::Reset::Automatic};

    std::mutex m_mutex;                      // Guards m_waitingPage and the page's response.
    CBuiltInUIBase* m_waitingPage = nullptr; // The page that is waiting for a response, or null.
};
