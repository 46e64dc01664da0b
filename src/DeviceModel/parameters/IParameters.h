// The registry of a device's parameter stores. Each store has an id, and each thread has an active store.
#pragma once

#include <cstdint>
#include <mutex>

class IVirtualMemory;

class IParameters
{
public:
    virtual ~IParameters() = default;

    // Returns false if the id is already in use. The registry does not own the store.
    virtual bool AddVirtualMemory(IVirtualMemory& store, std::uint32_t id) = 0;

    // Select the active store of the calling thread. A thread that has not selected a store uses the first store that
    // any thread has selected. If the store is unknown, these functions throw and leave the selection unchanged.
    //
    // SelectVirtualMemoryByName selects the registered store that has the same name as `store`.
    virtual IVirtualMemory& SelectVirtualMemory(std::uint32_t id) = 0;
    virtual IVirtualMemory& SelectVirtualMemoryByName(const IVirtualMemory& store) = 0;

    virtual IVirtualMemory* GetActiveVirtualMemory() const = 0; // Returns null before the first selection.

    // Returns the id of the active store. If several stores have the same name as the active store, returns the lowest
    // of their ids.
    virtual std::uint32_t GetActiveVirtualMemoryID() const = 0;

    virtual IVirtualMemory& GetVirtualMemory(std::uint32_t id) const = 0;

    // Returns the lock that callers must hold to make several operations on the stores atomic. Acquire this lock before
    // the UI manager's lock and before the stores' own locks. While holding it, never wait for another thread and never
    // call the frame or another DTM.
    virtual std::recursive_mutex* GetLock() const = 0;
};
