// Runs device methods (see IMethod), one at a time. A method runs on the thread that calls ExecuteMethod, usually the
// command worker. All functions except ExecuteMethod and ExecuteMethodByName are thread-safe.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IMethod;

class IOperations
{
public:
    virtual ~IOperations() = default;

    // Runs a method and waits until it has ended. The user interface `progId` shows the method's pages and is notified
    // when the method has ended.
    //
    // A method can also run as an action of a parameter, before or after the parameter is read, written or edited.
    // `progId` is then empty. An action has no start page, and no user interface is notified when it has ended.
    //
    // Always returns true. If another method is already running, the new method is skipped. This is normal, because the
    // running method may read or write a parameter that has an action.
    virtual bool ExecuteMethod(std::uint32_t methodId, std::u16string_view progId) = 0;

    // Throws CBaseException if the name is unknown.
    virtual bool ExecuteMethodByName(std::u16string_view name, std::u16string_view progId) = 0;

    // When the user starts a method, the command worker may still be busy. Call ReserveMethod when you add the method
    // to the worker's queue. From then on, the method counts as running: the user can cancel it, but cannot start
    // another one.
    virtual bool ReserveMethod() = 0; // Returns false if a method is already reserved.
    virtual void ReleaseMethod() = 0; // Must be called if the reserved method is removed from the queue.

    // Cancels the running method and the reserved method. Returns false if no method is running or reserved.
    virtual bool CancelMethod() = 0;

    // Passes the user's response to a page on to the running method. Returns false if no method is running.
    virtual bool SetMethodResponse(const Text& response) = 0;

    // Returns false if CancelMethod() would cause abort methods to run.
    virtual bool CanCancelWithoutAbortMethods() const = 0;

    virtual bool IsMethodRunning() const = 0;

    // GetMethod returns null if the id is unknown. GetMethodByName throws CBaseException if the name is unknown.
    virtual IMethod* GetMethod(std::uint32_t methodId) const = 0;
    virtual IMethod* GetMethodByName(std::u16string_view name) const = 0;
};
