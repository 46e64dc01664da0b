// A device method guides the user through a task, such as a self-test of the device.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IMethod
{
public:
    virtual ~IMethod() = default;

    // Call this before Run(), to discard an abort request that arrived too late for the previous run. The request would
    // otherwise cancel the next run.
    virtual void ClearAbortRequest() = 0;

    // Runs the device method on the calling thread. Returns an empty string if the method fails or is cancelled.
    virtual Text Run(const Text& argument, std::u16string_view progId, IMethod* caller) = 0;

    // Cancels the device method: immediately if a page is open, otherwise when the device method tries to show the next
    // page. Thread-safe.
    virtual void Abort() = 0;

    // Passes the user's response to the device method's current page. Thread-safe.
    virtual void SetResponse(const Text& response) = 0;

    // Returns the device method whose failure or cancellation started this one (see AddAbortMethod), or null.
    virtual IMethod* GetCaller() const = 0;

    // Returns the device method that is running because this one failed or was cancelled (see AddAbortMethod), or null.
    virtual IMethod* GetRunningSubMethod() const = 0;

    virtual std::uint32_t GetID() const = 0;
    virtual const Text& GetName() const = 0;

    // The label and the help text are keys, which are translated into the user's language. The help key is empty if
    // there is no help text.
    virtual const Text& GetLabel() const = 0;
    virtual void SetLabel(Text key) = 0;
    virtual const Text& GetHelp() const = 0;
    virtual void SetHelp(Text key) = 0;

    // Adds an abort method, a device method that runs if this one fails or is cancelled. Returns false if there are
    // already too many.
    virtual bool AddAbortMethod(IMethod& method) = 0;
    // Returns true if there are abort methods. Run() removes all abort methods when it ends, so they must be added
    // again for each run.
    virtual bool HasAbortMethods() const = 0;

    virtual bool GetVisible() const = 0; // Returns true if menus show a button for the device method.
    virtual void SetVisible(bool isInMenus) = 0;

    virtual Text GetUIProgID() const = 0; // The user interface that shows the device method's pages.

    // Call SetAbortMethodRun(true) before you run an abort method, so that Run() does not show the start page with the
    // help text. Run() resets the flag.
    virtual bool IsAbortMethodRun() const = 0;
    virtual void SetAbortMethodRun(bool runsAsAbortMethod) = 0;

    // Performs the steps of the device method. Called by Run().
    virtual Text Execute(const Text& argument, IMethod* caller) = 0;
};
