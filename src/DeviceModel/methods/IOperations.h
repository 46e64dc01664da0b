// The methods of the device. One runs at a time, on the thread that starts it: the command worker, or in place of an
// action of a parameter whoever reads, writes or edits it. All else may be called by any thread.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IMethod;

class IOperations
{
public:
    virtual ~IOperations() = default;

    // Runs a method to its end, with its pages in the user interface of that ProgID, which hears of the end. Without
    // one it is an action and shows none. True also if it is refused because another one runs: an action may be part of
    // a method.
    virtual bool ExecuteMethod(std::uint32_t method, std::u16string_view progId) = 0;
    virtual bool ExecuteMethodByName(std::u16string_view name, std::u16string_view progId) = 0; // Throws if unknown.

    // What the user chooses may have to wait before it is executed. From its reservation to its end it counts as
    // running: it can be cancelled, and no other one can be reserved.
    virtual bool ReserveMethod() = 0; // False if there is one already.
    virtual void ReleaseMethod() = 0; // It will not be executed.

    // For the running method; false without one.
    virtual bool CancelMethod() = 0;
    virtual bool SetMethodResponse(const Text& response) = 0; // The user's answer to its page.

    virtual bool CanCancelWithoutAbortMethods() const = 0;
    virtual bool IsMethodRunning() const = 0;

    virtual IMethod* GetMethod(std::uint32_t method) const = 0;           // Null if it is unknown.
    virtual IMethod* GetMethodByName(std::u16string_view name) const = 0; // Throws if the name is unknown.
};
