// The registry of all parameter stores of a device. Each thread selects the store that it works with.
#pragma once

#include <cstdint>
#include <mutex>

class IVirtualMemory;

class IParameters
{
public:
    virtual ~IParameters() = default;

    // Returns false if `storeId` is already in use. The caller still owns `store`.
    virtual bool AddVirtualMemory(IVirtualMemory& store, std::uint32_t storeId) = 0;

    // Selects the active store of the calling thread. Throws std::runtime_error if there is no such store.
    virtual IVirtualMemory& SelectVirtualMemory(std::uint32_t storeId) = 0;

    // Like SelectVirtualMemory(), but selects the registered store that has the same name as `store`.
    virtual IVirtualMemory& SelectVirtualMemoryByName(const IVirtualMemory& store) = 0;

    // Returns the store that the calling thread has selected. If this thread has not selected a store, returns the
    // first store that any thread has ever selected, or null if there is none.
    virtual IVirtualMemory* GetActiveVirtualMemory() const = 0;

    virtual std::uint32_t GetActiveVirtualMemoryID() const = 0;

    virtual IVirtualMemory& GetVirtualMemory(std::uint32_t storeId) const = 0;

    // Lock this mutex for work on several parameters, such as building a request. To avoid deadlocks, lock this mutex
    // before the UI manager's lock. While holding this mutex, don't wait for other threads, the frame application or
    // another DTM.
    virtual std::recursive_mutex* GetLock() const = 0;
};
