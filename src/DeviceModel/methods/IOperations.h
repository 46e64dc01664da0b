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

    // If another device method is already running, only logs a message, but still returns true. `progId` identifies the
    // user interface that shows the device method's pages. If `progId` is empty, the start page is skipped.
    virtual bool ExecuteMethod(std::uint32_t methodId, std::u16string_view progId) = 0;

    // Throws CBaseException if the name is unknown.
    virtual bool ExecuteMethodByName(std::u16string_view name, std::u16string_view progId) = 0;

    // Call this before you queue a device method. Returns false until the previously reserved device method has
    // finished.
    virtual bool ReserveMethod() = 0;

    // Call this if the reserved device method is removed from the queue without having run.
    virtual void ReleaseReservation() = 0;

    // Cancels the running device method and the one in the queue.
    virtual bool CancelMethod() = 0;

    // `response` is the XML document of the page that the user has filled in.
    virtual bool SetMethodResponse(const Text& response) = 0;

    virtual bool CanCancelWithoutAbortMethods() const = 0; // See IMethod::AddAbortMethod().

    virtual bool IsMethodRunning() const = 0;

    virtual IMethod* GetMethod(std::uint32_t methodId) const = 0;         // Returns null if the id is unknown.
    virtual IMethod* GetMethodByName(std::u16string_view name) const = 0; // Throws CBaseException if unknown.
};
