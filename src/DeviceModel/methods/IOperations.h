// Runs device methods on the calling thread, one at a time. Thread-safe, except for ExecuteMethod and
// ExecuteMethodByName.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IMethod;

class IOperations
{
public:
    virtual ~IOperations() = default;

    // Returns true even if the method is skipped because another method is running. If `progId` is empty, the method
    // has no start page.
    virtual bool ExecuteMethod(std::uint32_t methodId, std::u16string_view progId) = 0;

    // Throws CBaseException if the name is unknown.
    virtual bool ExecuteMethodByName(std::u16string_view name, std::u16string_view progId) = 0;

    // Call this before you queue a method, so that the user can cancel it. Returns false if a method is already
    // reserved.
    virtual bool ReserveMethod() = 0;

    // Call this if the reserved method is removed from the queue without running.
    virtual void ReleaseReservation() = 0;

    // Cancels the running method and the reserved method. Returns false if no method is running or reserved.
    virtual bool CancelMethod() = 0;

    // `response` is the page that the user answered, as XML. Returns false if no method is running.
    virtual bool SetMethodResponse(const Text& response) = 0;

    // Returns false if the running method has abort methods, which would run after a call to CancelMethod().
    virtual bool CanCancelWithoutAbortMethods() const = 0;

    virtual bool IsMethodRunning() const = 0;

    virtual IMethod* GetMethod(std::uint32_t methodId) const = 0;         // Returns null if the id is unknown.
    virtual IMethod* GetMethodByName(std::u16string_view name) const = 0; // Throws CBaseException if unknown.
};
