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

    // Runs the device method. If another device method is already running, logs a message instead. Returns true in both
    // cases. `progId` identifies the user interface that shows the pages of the device method. If `progId` is empty,
    // the start page, which explains the device method, is skipped.
    virtual bool ExecuteMethod(std::uint32_t methodId, std::u16string_view progId) = 0;

    // Throws CBaseException if the name is unknown.
    virtual bool ExecuteMethodByName(std::u16string_view name, std::u16string_view progId) = 0;

    // Call this before you queue a device method. Only one device method can be reserved at a time, so this function
    // returns false until the previous one has finished.
    virtual bool ReserveMethod() = 0;

    // Undoes ReserveMethod(). Call this if the device method is removed from the queue without having run.
    virtual void ReleaseReservation() = 0;

    // Cancels the running device method and the queued one (see ReserveMethod). Returns false if there is no device
    // method to cancel.
    virtual bool CancelMethod() = 0;

    // Passes the user's input to the running device method. `response` is the XML document of the page that the user
    // has filled in. Returns false if no device method is running.
    virtual bool SetMethodResponse(const Text& response) = 0;

    // Returns false if cancelling the running device method would start abort methods (see IMethod::AddAbortMethod).
    virtual bool CanCancelWithoutAbortMethods() const = 0;

    virtual bool IsMethodRunning() const = 0;

    virtual IMethod* GetMethod(std::uint32_t methodId) const = 0;         // Returns null if the id is unknown.
    virtual IMethod* GetMethodByName(std::u16string_view name) const = 0; // Throws CBaseException if unknown.
};
