// Runs device methods on the calling thread, one at a time. Call ExecuteMethod and ExecuteMethodByName only on the
// command worker thread. The other functions are thread-safe.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IMethod;

class IOperations
{
public:
    virtual ~IOperations() = default;

    // Runs a device method and shows its pages in the user interface `progId`. If `progId` is empty, shows the pages in
    // all open user interfaces, but skips the start page with the help text. Always returns true, even if the device
    // method is not started because another one is running.
    virtual bool ExecuteMethod(std::uint32_t methodId, std::u16string_view progId) = 0;

    // Throws CBaseException if the name is unknown.
    virtual bool ExecuteMethodByName(std::u16string_view name, std::u16string_view progId) = 0;

    // Call this before you queue a device method. Returns false until the previously reserved device method has
    // finished.
    virtual bool ReserveMethod() = 0;

    // Call this if the reserved device method is removed from the queue without having run.
    virtual void ReleaseReservation() = 0;

    // Cancels the running device method, and the one that is still waiting in the queue.
    virtual bool CancelMethod() = 0;

    // Passes the user's response to the running device method.
    virtual bool SetMethodResponse(const Text& response) = 0;

    // Returns true if cancelling the device method would not start any abort methods (see IMethod::AddAbortMethod).
    virtual bool CanCancelWithoutAbortMethods() const = 0;

    virtual bool IsMethodRunning() const = 0;

    virtual IMethod* GetMethod(std::uint32_t methodId) const = 0;         // Returns null if the id is unknown.
    virtual IMethod* GetMethodByName(std::u16string_view name) const = 0; // Throws CBaseException if unknown.
};
