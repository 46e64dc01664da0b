// A device method is a small program that guides the user through a task step by step, such as a self-test of the
// device. It sends commands to the device and shows pages to the user.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IMethod
{
public:
    virtual ~IMethod() = default;

    // Must be called before Run(). Discards old abort requests. Any later call to Abort() ends the new run.
    virtual void PrepareRun() = 0;

    // Runs the method and waits until it has ended. Returns the result of Execute(), or an empty string if the method
    // was cancelled or has failed. The user interface `progId` shows the method's pages.
    //
    // `caller` is usually null. However, if a method ends early, it runs its abort methods and passes itself as their
    // `caller`. Their pages are shown in the caller's user interface, and `progId` is ignored.
    virtual Text Run(const Text& argument, std::u16string_view progId, IMethod* caller) = 0;

    // Ends the method as soon as it waits for the user: at the current page, or otherwise at the next one. Thread-safe.
    virtual void Abort() = 0;

    // Must be called when the user has responded to a page. Thread-safe.
    virtual void SetResponse(const Text& response) = 0;

    virtual IMethod* GetCaller() const = 0;
    virtual IMethod* GetRunningSubMethod() const = 0; // Returns the running abort method, or null.

    virtual std::uint32_t GetID() const = 0;
    virtual const Text& GetName() const = 0;
    virtual const Text& GetLabel() const = 0; // The label and the help text are language keys.
    virtual void SetLabel(Text key) = 0;
    virtual const Text& GetHelp() const = 0; // Empty if the method has no help text.
    virtual void SetHelp(Text key) = 0;

    // Adds an abort method, which runs if this method is cancelled or fails. The list of abort methods is cleared at
    // the end of each run. Returns false if the list is full. The methods of the multiplexer have no abort methods.
    virtual bool AddAbortMethod(IMethod& method) = 0;
    virtual bool HasAbortMethods() const = 0;

    virtual bool GetVisible() const = 0; // Returns true if menus contain a button that starts the method.
    virtual void SetVisible(bool visible) = 0;

    virtual Text GetUIProgID() const = 0;

    // If this flag is true, the next run is that of an abort method, which has no start page. Run() clears the flag.
    virtual bool IsAbortMethodRun() const = 0;
    virtual void SetAbortMethodRun(bool isAbortMethodRun) = 0;

    // Contains the steps of the method. Called by Run().
    virtual Text Execute(const Text& argument, IMethod* caller) = 0;
};
