// A device method guides the user through a task, such as a self-test of the device.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IMethod
{
public:
    virtual ~IMethod() = default;

    // Call this before Run(). An abort request may have arrived too late for the previous run, and must not cancel the
    // next one.
    virtual void ClearAbortRequest() = 0;

    // Runs the device method on the calling thread. Returns an empty string if the method fails or is cancelled.
    virtual Text Run(const Text& argument, std::u16string_view progId, IMethod* caller) = 0;

    // Cancels the device method. If it is not showing a page, it continues until it tries to show one. Thread-safe.
    virtual void Abort() = 0;

    // Passes the user's response to the device method's current page. Thread-safe.
    virtual void SetResponse(const Text& response) = 0;

    // If this is an abort method, returns the device method that failed or was cancelled. Otherwise returns null.
    virtual IMethod* GetCaller() const = 0;

    // Returns the abort method that is running, or null (see AddAbortMethod).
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
    // Returns true if other device methods will run if this one fails or is cancelled (see AddAbortMethod). They must
    // be added again for each run.
    virtual bool HasAbortMethods() const = 0;

    virtual bool GetVisible() const = 0; // Returns true if menus show a button for the device method.
    virtual void SetVisible(bool isInMenus) = 0;

    virtual Text GetUIProgID() const = 0; // The user interface that shows the device method's pages.

    // An abort method runs without its start page. Call SetAbortMethodRun(true) before you run one; Run() resets the
    // flag.
    virtual bool IsAbortMethodRun() const = 0;
    virtual void SetAbortMethodRun(bool runsAsAbortMethod) = 0;

    // Performs the steps of the device method. Called by Run().
    virtual Text Execute(const Text& argument, IMethod* caller) = 0;
};
