// A device method: a small procedure that communicates with the device and guides the user step by step.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IMethod
{
public:
    virtual ~IMethod() = default;

    // Must be called before Run(). Aborts and responses that arrive after this call belong to the new run.
    virtual void PrepareRun() = 0;

    // Runs the method until it completes or ends early. Returns the result of Execute(), or an empty string if the
    // method has ended early.
    //
    // The user interface `progId` shows the pages of the method. `caller` is null, unless this method runs as an abort
    // method. In this case, `caller` is the method that has ended early, and the caller's user interface shows the
    // pages.
    virtual Text Run(const Text& argument, std::u16string_view progId, IMethod* caller) = 0;

    // Ends the method at the current page. If the method is not showing a page, it ends at the next page. Thread-safe.
    virtual void Abort() = 0;

    // Must be called when the user has responded to a page. Thread-safe.
    virtual void SetResponse(const Text& response) = 0;

    virtual IMethod* GetCaller() const = 0;
    virtual IMethod* GetRunningSubMethod() const = 0;

    virtual std::uint32_t GetID() const = 0;
    virtual const Text& GetName() const = 0;
    virtual const Text& GetLabel() const = 0; // The label and the help text are language keys.
    virtual void SetLabel(Text key) = 0;
    virtual const Text& GetHelp() const = 0; // Empty if the method has no help text.
    virtual void SetHelp(Text key) = 0;

    // Adds an abort method, which runs if this method ends early. The list is cleared at the end of each run. Returns
    // false if the list is full. The methods of the multiplexer have no abort methods.
    virtual bool AddAbortMethod(IMethod& method) = 0;
    virtual bool HasAbortMethods() const = 0;

    virtual bool GetVisible() const = 0; // Whether menus show a button for the method.
    virtual void SetVisible(bool visible) = 0;

    virtual Text GetUIProgID() const = 0;
    virtual bool IsAbortMethodRun() const = 0;
    virtual void SetAbortMethodRun(bool isAbortMethodRun) = 0;

    virtual Text Execute(const Text& argument, IMethod* caller) = 0; // The body of the method. Called by Run().
};
