// Runs device methods on the calling thread. If one is already running, any other is skipped. Call ExecuteMethod and
// ExecuteMethodByName only on the command worker thread; the other functions are thread-safe.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IMethod;

class IOperations
{
public:
    virtual ~IOperations() = default;

    // Does not run the device method if another one is running. If `progId` is empty, skips the start page. The return
    // value is always true.
    virtual bool ExecuteMethod(std::uint32_t methodId, std::u16string_view progId) = 0;

    // Throws CBaseException if the name is unknown.
    virtual bool ExecuteMethodByName(std::u16string_view name, std::u16string_view progId) = 0;

    // Call this before you queue a device method, so that CancelMethod can cancel it before it starts. Returns false if
    // another reserved device method is still queued or running.
    virtual bool ReserveMethod() = 0;

    // Call this if you called ReserveMethod(), but the device method was removed from the queue before it ran.
    virtual void ReleaseReservation() = 0;

    // Cancels the device method that is running and the one that is reserved (see ReserveMethod). Returns false if
    // there is nothing to cancel.
    virtual bool CancelMethod() = 0;

    // `response` is an XML document: the page, with the user's input filled in. Returns false if no device method is
    // running.
    virtual bool SetMethodResponse(const Text& response) = 0;

    // Returns true if the running device method can be cancelled without starting its abort methods (see
    // IMethod::AddAbortMethod).
    virtual bool CanCancelWithoutAbortMethods() const = 0;

    virtual bool IsMethodRunning() const = 0;

    virtual IMethod* GetMethod(std::uint32_t methodId) const = 0;         // Returns null if the id is unknown.
    virtual IMethod* GetMethodByName(std::u16string_view name) const = 0; // Throws CBaseException if unknown.
};
