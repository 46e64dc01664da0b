// A device method guides the user through a task, such as a self-test of the device.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IMethod
{
public:
    virtual ~IMethod() = default;

    // Call this before Run(), to discard an abort request that was meant for the previous run.
    virtual void ClearAbortRequest() = 0;

    // Runs the device method and returns its result, or an empty string if the device method fails or is cancelled.
    virtual Text Run(const Text& argument, std::u16string_view progId, IMethod* caller) = 0;

    // Cancels the device method immediately if it is showing a page to the user, otherwise when it tries to show the
    // next page. Thread-safe.
    virtual void Abort() = 0;

    // Passes the user's response to the current page. Thread-safe.
    virtual void SetResponse(const Text& response) = 0;

    // Returns the `caller` that was passed to Run(). The caller of an abort method is the device method that failed or
    // was cancelled.
    virtual IMethod* GetCaller() const = 0;

    // Returns the abort method that is now running because this device method failed or was cancelled. Returns null if
    // no abort method is running.
    virtual IMethod* GetRunningSubMethod() const = 0;

    virtual std::uint32_t GetID() const = 0;
    virtual const Text& GetName() const = 0;

    // The label and the help text are translation keys.
    virtual const Text& GetLabel() const = 0;
    virtual void SetLabel(Text key) = 0;
    virtual const Text& GetHelp() const = 0;
    virtual void SetHelp(Text key) = 0;

    // Adds an abort method, which runs if this device method fails or is cancelled. Returns false if there are already
    // too many abort methods. Run() removes all abort methods when it ends.
    virtual bool AddAbortMethod(IMethod& method) = 0;
    virtual bool HasAbortMethods() const = 0;

    virtual bool GetVisible() const = 0;
    virtual void SetVisible(bool isInMenus) = 0;

    virtual Text GetUIProgID() const = 0; // The user interface that shows the device method's pages.

    // Run() normally shows a start page first. To run an abort method without this page, call SetAbortMethodRun(true)
    // before each call of Run().
    virtual bool IsAbortMethodRun() const = 0;
    virtual void SetAbortMethodRun(bool runsAsAbortMethod) = 0;

    // Performs the steps of the device method. Called by Run().
    virtual Text Execute(const Text& argument, IMethod* caller) = 0;
};
