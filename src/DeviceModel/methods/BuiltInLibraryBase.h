// The functions that device methods can call, for example to show a message. Call them only on the thread that runs the
// device method, except for functions that are marked as thread-safe.
#pragma once

#include "DeviceModel/methods/BuiltInPages.h"
#include "platform/Event.h"

#include <mutex>

class CMethodEnvironment;
class IVirtualMemory;

// Functions that show a page throw cancel_exception if the device method is cancelled or the user closes the window.
class CBuiltInLibraryBase
{
public:
    // The ids of the parameters whose values replace "%{0}", "%{1}" and so on in a prompt.
    using MessageArgumentIds = std::span<const std::uint32_t>;

    explicit CBuiltInLibraryBase(const CMethodEnvironment& environment) : m_environment(environment) {}
    CBuiltInLibraryBase(const CBuiltInLibraryBase&) = delete;
    CBuiltInLibraryBase& operator=(const CBuiltInLibraryBase&) = delete;

    struct MethodContext // Set at the start of each run of the method.
    {
        Text labelKey{};
        Text progId{};
        IVirtualMemory* store = nullptr;
        ILocalVariableAccess* localVariables = nullptr;
    };
    void SetMethodContext(MethodContext context) { m_methodContext = std::move(context); }

    void Delay(std::uint32_t seconds, std::u16string_view prompt, MessageArgumentIds argumentIds = {});
    void Acknowledge(std::u16string_view prompt, MessageArgumentIds argumentIds = {});

    // Asks the user for the value of a local variable. Returns false if the value cannot be stored.
    bool GetLocalVarValue(std::u16string_view prompt, MessageArgumentIds argumentIds, std::u16string_view variableName);

    // Sets the value of a numeric parameter. Returns false if the parameter is not numeric.
    bool ValueAssign(std::uint32_t parameterId, double value);
    bool ValueAssignInteger(std::uint32_t parameterId, std::int32_t value) { return ValueAssign(parameterId, value); }

    // Forwards the user's response to the page that is waiting for it. Throws CBaseException if `response` is invalid
    // XML. Thread-safe.
    void OnResponse(std::u16string_view response);

    // Cancels the device method immediately if it is showing a page to the user, otherwise when it tries to show the
    // next page. Thread-safe.
    void Abort() { m_abortRequested.Set(); }

    // Returns true if Abort() has been called, and clears the request. Thread-safe.
    bool TakeAbortRequest() { return m_abortRequested.Wait(std::chrono::milliseconds(0)); }

protected:
    ~CBuiltInLibraryBase() = default;

    void RunUIBuiltIn(CBuiltInUIBase& page); // Shows the page and waits for the user's response.
    const Text& GetMethodLabelKey() const { return m_methodContext.labelKey; }

private:
    MessageVariables GetMessageVariables(MessageArgumentIds argumentIds) const;

    // Returns the id of the user interface that shows the page (see FindUserInterfaceId).
    std::uint32_t ShowPage(const CBuiltInUIBase& page);
    void SetUnansweredPage(CBuiltInUIBase* page);

    const CMethodEnvironment& m_environment;
    MethodContext m_methodContext;
    Event m_responseReceived{Event::Reset::Automatic};
    Event m_abortRequested{Event::Reset::Automatic};

    std::mutex m_pageMutex; // Guards m_unansweredPage, and the response that is stored in that page.
    CBuiltInUIBase* m_unansweredPage = nullptr; // The page that is waiting for the user's response, or null.
};
