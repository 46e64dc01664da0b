// Runs device methods, one at a time. A method runs on the thread that calls ExecuteMethod, usually the command worker.
// All functions except ExecuteMethod and ExecuteMethodByName are thread-safe.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IMethod;

class IOperations
{
public:
    virtual ~IOperations() = default;

    // Runs a method and waits until it ends. The user interface `progId` shows the method's pages and is notified when
    // the method ends.
    //
    // A method can also be the action of a parameter: it then runs before or after the parameter is read, written or
    // edited. If `progId` is empty, the method has no start page, and no user interface is notified.
    //
    // Always returns true. If another method is running, the new one is skipped. This is normal for actions, because a
    // running method may read or write a parameter that has an action.
    virtual bool ExecuteMethod(std::uint32_t methodId, std::u16string_view progId) = 0;

    // Throws CBaseException if the name is unknown.
    virtual bool ExecuteMethodByName(std::u16string_view name, std::u16string_view progId) = 0;

    // Must be called when a method is added to the command worker's queue. From then on, the user can cancel the
    // method, but cannot start another one. Returns false if a method is already reserved.
    virtual bool ReserveMethod() = 0;

    // Must be called if the reserved method is removed from the queue without running.
    virtual void ReleaseReservation() = 0;

    // Cancels the running method and the reserved method. Returns false if no method is running or reserved.
    virtual bool CancelMethod() = 0;

    // Sends the page with the user's response to the running method. Returns false if no method is running.
    virtual bool SetMethodResponse(const Text& response) = 0;

    // Returns false if CancelMethod() would cause abort methods to run.
    virtual bool CanCancelWithoutAbortMethods() const = 0;

    virtual bool IsMethodRunning() const = 0;

    // GetMethod returns null if the id is unknown. GetMethodByName throws CBaseException if the name is unknown.
    virtual IMethod* GetMethod(std::uint32_t methodId) const = 0;
    virtual IMethod* GetMethodByName(std::u16string_view name) const = 0;
};
