// A device method is a small program that guides the user through a task step by step, such as a self-test of the
// device. It sends commands to the device and shows pages to the user.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IMethod
{
public:
    virtual ~IMethod() = default;

    // Call this before Run(), otherwise an old abort request could cancel the new run.
    virtual void ClearAbortRequest() = 0;

    // Runs the method on the calling thread. The user interface `progId` shows the method's pages. Returns the result
    // of Execute(), or an empty string if the method fails or is cancelled.
    //
    // For an abort method, `caller` is the method that failed or was cancelled. The pages then appear in the caller's
    // user interface, and `progId` is ignored. For all other methods, `caller` is null.
    virtual Text Run(const Text& argument, std::u16string_view progId, IMethod* caller) = 0;

    // Cancels the method. Takes effect immediately if the method is waiting for the user, otherwise when it shows the
    // next page. Thread-safe.
    virtual void Abort() = 0;

    // Call this when the user responds to a page. Thread-safe.
    virtual void SetResponse(const Text& response) = 0;

    virtual IMethod* GetCaller() const = 0;
    virtual IMethod* GetRunningSubMethod() const = 0; // The running abort method, or null (see AddAbortMethod).

    virtual std::uint32_t GetID() const = 0;
    virtual const Text& GetName() const = 0;

    // The label and the help text are language keys. The help key is empty if the method has no help text.
    virtual const Text& GetLabel() const = 0;
    virtual void SetLabel(Text key) = 0;
    virtual const Text& GetHelp() const = 0;
    virtual void SetHelp(Text key) = 0;

    // Adds an abort method, which runs if this method fails or is cancelled. At the end of each run, all abort methods
    // are removed. Returns false if the list of abort methods is full.
    //
    // The methods of the multiplexer have no abort methods.
    virtual bool AddAbortMethod(IMethod& method) = 0;
    virtual bool HasAbortMethods() const = 0;

    virtual bool GetVisible() const = 0; // Returns true if menus show a button for the method.
    virtual void SetVisible(bool isInMenus) = 0;

    virtual Text GetUIProgID() const = 0;

    // Set this flag before you run this method as an abort method. Run() then skips the start page and clears the flag.
    virtual bool IsAbortMethodRun() const = 0;
    virtual void SetAbortMethodRun(bool runsAsAbortMethod) = 0;

    // Performs the steps of the method. Called by Run().
    virtual Text Execute(const Text& argument, IMethod* caller) = 0;
};
