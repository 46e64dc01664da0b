// Runs the methods of the device, one at a time. A method runs on the thread that calls ExecuteMethod, usually the
// command worker. All functions except ExecuteMethod and ExecuteMethodByName are thread-safe.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IMethod;

class IOperations
{
public:
    virtual ~IOperations() = default;

    // Runs a method until it completes or ends early. The user interface `progId` shows the pages and is notified when
    // the method has ended. `progId` is empty for an action that runs before or after a parameter is read or written.
    // Such an action has no start page, and no user interface is notified when it has ended.
    //
    // Always returns true, even if the method is skipped because another method is running. This is not an error: the
    // running method may read or write a parameter that has an action.
    virtual bool ExecuteMethod(std::uint32_t method, std::u16string_view progId) = 0;

    // Throws CBaseException if the name is unknown.
    virtual bool ExecuteMethodByName(std::u16string_view name, std::u16string_view progId) = 0;

    // A method that the user starts may have to wait for the command worker. Call ReserveMethod when the method is
    // queued. From then on, the method counts as running: it can be cancelled, and no other method can be reserved.
    virtual bool ReserveMethod() = 0; // Returns false if a method is already reserved.
    virtual void ReleaseMethod() = 0; // Must be called if the reserved method will not run.

    // Cancels the running method and the reserved method. Returns false if no method is running or reserved.
    virtual bool CancelMethod() = 0;

    // Must be called when the user has responded to a page. Returns false if no method is running.
    virtual bool SetMethodResponse(const Text& response) = 0;

    virtual bool CanCancelWithoutAbortMethods() const = 0;
    virtual bool IsMethodRunning() const = 0;

    // GetMethod returns null if the id is unknown. GetMethodByName throws CBaseException if the name is unknown.
    virtual IMethod* GetMethod(std::uint32_t method) const = 0;
    virtual IMethod* GetMethodByName(std::u16string_view name) const = 0;
};
