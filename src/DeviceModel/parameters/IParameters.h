// The registry of a device's parameter stores. Each thread works with one of the stores, which is called its active
// store. A thread that never selected a store uses the first store that any thread selected.
#pragma once

#include <cstdint>
#include <mutex>

class IVirtualMemory;

class IParameters
{
public:
    virtual ~IParameters() = default;

    // Returns false if the id is already in use. The registry does not own the store.
    virtual bool AddVirtualMemory(IVirtualMemory& store, std::uint32_t storeId) = 0;

    // Selects the active store of the calling thread. Throws std::runtime_error if the id is unknown.
    virtual IVirtualMemory& SelectVirtualMemory(std::uint32_t storeId) = 0;

    // Like SelectVirtualMemory, but selects the registered store that has the same name as `store`.
    virtual IVirtualMemory& SelectVirtualMemoryByName(const IVirtualMemory& store) = 0;

    virtual IVirtualMemory* GetActiveVirtualMemory() const = 0; // Returns null if no thread has selected a store.

    // Returns the id of the active store. If several stores have the same name, returns the lowest of their ids.
    virtual std::uint32_t GetActiveVirtualMemoryID() const = 0;

    virtual IVirtualMemory& GetVirtualMemory(std::uint32_t storeId) const = 0;

    // Hold this lock to protect a sequence of operations on the stores from other threads. Acquire it before the lock
    // of the UI manager and before the locks of the stores. While you hold it, never wait for another thread, and never
    // call the frame or another DTM.
    virtual std::recursive_mutex* GetLock() const = 0;
};
