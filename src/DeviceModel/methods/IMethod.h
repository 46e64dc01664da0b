// A small procedure of the device that talks to it and to the user, step by step.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IMethod
{
public:
    virtual ~IMethod() = default;

    // Whoever is about to run it says so first: from then on aborts and answers are meant for that run.
    virtual void BeginRun() = 0;

    // Runs it to its end, whatever that is, with its pages in the user interface of that ProgID. The caller is the
    // method that runs this one because it has ended early itself.
    virtual Text Run(const Text& argument, std::u16string_view progId, IMethod* caller) = 0;
    virtual void Abort() = 0;                           // Any thread. The page that waits, or the next one, ends it.
    virtual void SetResponse(const Text& response) = 0; // The user's answer to its page. Any thread.

    virtual IMethod* GetCaller() const = 0;
    virtual IMethod* GetRunningSubMethod() const = 0;

    virtual std::uint32_t GetID() const = 0;
    virtual const Text& GetName() const = 0;
    virtual const Text& GetLabel() const = 0; // Label and help are keys of the language file.
    virtual void SetLabel(Text key) = 0;
    virtual const Text& GetHelp() const = 0; // Empty if it has none.
    virtual void SetHelp(Text key) = 0;

    // Those to run if the coming run ends early. Afterwards the list is empty. No method of the multiplexer has any.
    virtual bool AddAbortMethod(IMethod& method) = 0; // False if there are too many.
    virtual bool HasAbortMethods() const = 0;

    virtual bool GetVisible() const = 0; // Whether menus offer it.
    virtual void SetVisible(bool visible) = 0;

    virtual Text GetUIProgID() const = 0;
    virtual bool IsAbortMethodRun() const = 0;
    virtual void SetAbortMethodRun(bool isAbortMethodRun) = 0;

    virtual Text Execute(const Text& argument, IMethod* caller) = 0; // The body.
};
