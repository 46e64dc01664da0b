// The registry of a device's parameter stores. Each thread can have a different active store.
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

    // If the calling thread has not selected a store, returns the first store that any thread selected. Returns null if
    // there is none.
    virtual IVirtualMemory* GetActiveVirtualMemory() const = 0;

    // Returns the id of the active store. Finds the store by its name, so each store should have a unique name.
    virtual std::uint32_t GetActiveVirtualMemoryID() const = 0;

    virtual IVirtualMemory& GetVirtualMemory(std::uint32_t storeId) const = 0;

    // Deadlocks are possible if a thread locks the UI manager first, or waits for another thread, the frame or another
    // DTM while holding this lock.
    virtual std::recursive_mutex* GetLock() const = 0;
};
