// A device method guides the user through a task, such as a self-test of the device.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IMethod
{
public:
    virtual ~IMethod() = default;

    // Clears any abort request that is left over from the previous run, so that it cannot cancel the next one.
    virtual void ClearAbortRequest() = 0;

    // Runs the device method on the calling thread. Returns an empty string if the method fails or is cancelled.
    virtual Text Run(const Text& argument, std::u16string_view progId, IMethod* caller) = 0;

    // Cancels the device method as soon as it shows a page, or at once if it is already showing one. Thread-safe.
    virtual void Abort() = 0;

    // Passes the user's response to the device method's current page. Thread-safe.
    virtual void SetResponse(const Text& response) = 0;

    // Returns the device method whose failure or cancellation started this one, or null if there is none.
    virtual IMethod* GetCaller() const = 0;

    // Returns the abort method that is running, or null (see AddAbortMethod).
    virtual IMethod* GetRunningSubMethod() const = 0;

    virtual std::uint32_t GetID() const = 0;
    virtual const Text& GetName() const = 0;

    // The label and the help text are language keys. The help key is empty if the device method has no help text.
    virtual const Text& GetLabel() const = 0;
    virtual void SetLabel(Text key) = 0;
    virtual const Text& GetHelp() const = 0;
    virtual void SetHelp(Text key) = 0;

    // Adds a device method that runs if this one fails or is cancelled (an abort method). Returns false if there are
    // already too many.
    virtual bool AddAbortMethod(IMethod& method) = 0;
    // Returns true if device methods will run when this one fails or is cancelled (see AddAbortMethod). Run() removes
    // them when it ends.
    virtual bool HasAbortMethods() const = 0;

    virtual bool GetVisible() const = 0; // Returns true if menus show a button for the device method.
    virtual void SetVisible(bool isInMenus) = 0;

    virtual Text GetUIProgID() const = 0; // The user interface that shows the device method's pages.

    // Set this before you run the device method because another one failed or was cancelled, so that it skips the start
    // page. Run() clears the flag.
    virtual bool IsAbortMethodRun() const = 0;
    virtual void SetAbortMethodRun(bool runsAsAbortMethod) = 0;

    // Performs the steps of the device method. Called by Run().
    virtual Text Execute(const Text& argument, IMethod* caller) = 0;
};
