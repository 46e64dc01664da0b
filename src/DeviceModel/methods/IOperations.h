// Runs device methods on the calling thread. Only one can run at a time; others are skipped. Call ExecuteMethod and
// ExecuteMethodByName on the command worker thread only; the other functions are thread-safe.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IMethod;

class IOperations
{
public:
    virtual ~IOperations() = default;

    // Runs the device method, unless another one is running. Always returns true. If `progId` is empty, skips the
    // method's start page.
    virtual bool ExecuteMethod(std::uint32_t methodId, std::u16string_view progId) = 0;

    // Throws CBaseException if the name is unknown.
    virtual bool ExecuteMethodByName(std::u16string_view name, std::u16string_view progId) = 0;

    // Call this before you queue a device method, so that CancelMethod can cancel it before it starts. Returns false if
    // a method that was queued earlier has not ended yet.
    virtual bool ReserveMethod() = 0;

    // Undoes ReserveMethod(). Needed if the device method is removed from the queue before it runs.
    virtual void ReleaseReservation() = 0;

    // Cancels the running device method and the method reserved with ReserveMethod(). Returns false if there is
    // neither.
    virtual bool CancelMethod() = 0;

    // `response` is the page that the user answered, as XML. Returns false if no device method is running.
    virtual bool SetMethodResponse(const Text& response) = 0;

    // Returns false if cancelling the running device method would start other methods (see IMethod::AddAbortMethod).
    virtual bool CanCancelWithoutAbortMethods() const = 0;

    virtual bool IsMethodRunning() const = 0;

    virtual IMethod* GetMethod(std::uint32_t methodId) const = 0;         // Returns null if the id is unknown.
    virtual IMethod* GetMethodByName(std::u16string_view name) const = 0; // Throws CBaseException if unknown.
};
