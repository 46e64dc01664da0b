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
    // the method ends. Always returns true.
    //
    // If `progId` is empty, the method has no start page, and no user interface is notified. This is the case for
    // methods that run automatically before or after a parameter is read, written or edited.
    //
    // Skips the method if another one is already running. For example, the running method may write a parameter that
    // would automatically start another method.
    virtual bool ExecuteMethod(std::uint32_t methodId, std::u16string_view progId) = 0;

    // Throws CBaseException if the name is unknown.
    virtual bool ExecuteMethodByName(std::u16string_view name, std::u16string_view progId) = 0;

    // Call this when you add a method to the command worker's queue. The method is then reserved until it ends: the
    // user can cancel it, but cannot start another one. Returns false if a method is already reserved.
    virtual bool ReserveMethod() = 0;

    // Call this if the reserved method is removed from the queue without running.
    virtual void ReleaseReservation() = 0;

    // Cancels the running method and the reserved method. Returns false if no method is running or reserved.
    virtual bool CancelMethod() = 0;

    // Sends the page with the user's response to the running method. Returns false if no method is running.
    virtual bool SetMethodResponse(const Text& response) = 0;

    // Returns false if the running method has abort methods, which would run after a call to CancelMethod().
    virtual bool CanCancelWithoutAbortMethods() const = 0;

    virtual bool IsMethodRunning() const = 0;

    virtual IMethod* GetMethod(std::uint32_t methodId) const = 0;         // Returns null if the id is unknown.
    virtual IMethod* GetMethodByName(std::u16string_view name) const = 0; // Throws CBaseException if unknown.
};
