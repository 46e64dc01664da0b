// Runs device methods on the calling thread, one at a time: a device method is skipped if another one is already
// running. Only the command worker thread may call ExecuteMethod and ExecuteMethodByName; the other functions are
// thread-safe.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IMethod;

class IOperations
{
public:
    virtual ~IOperations() = default;

    // Runs the device method, unless another one is running. If `progId` is empty, runs it without its start page.
    // Always returns true.
    virtual bool ExecuteMethod(std::uint32_t methodId, std::u16string_view progId) = 0;

    // Throws CBaseException if the name is unknown.
    virtual bool ExecuteMethodByName(std::u16string_view name, std::u16string_view progId) = 0;

    // Call this before you add a device method to the queue, so that CancelMethod() can cancel the device method before
    // it starts. Returns false if another reserved device method has not finished yet.
    virtual bool ReserveMethod() = 0;

    // Undoes ReserveMethod(). Call this if the device method is removed from the queue without having run.
    virtual void ReleaseReservation() = 0;

    // Cancels the running device method, and also a queued one for which ReserveMethod() was called. Returns false if
    // there is nothing to cancel.
    virtual bool CancelMethod() = 0;

    // Passes the user's response to the running device method. `response` is the XML document of the page, with the
    // user's input filled in. Returns false if no device method is running.
    virtual bool SetMethodResponse(const Text& response) = 0;

    // Returns false if cancelling the running device method would start abort methods (see IMethod::AddAbortMethod).
    virtual bool CanCancelWithoutAbortMethods() const = 0;

    virtual bool IsMethodRunning() const = 0;

    virtual IMethod* GetMethod(std::uint32_t methodId) const = 0;         // Returns null if the id is unknown.
    virtual IMethod* GetMethodByName(std::u16string_view name) const = 0; // Throws CBaseException if unknown.
};
