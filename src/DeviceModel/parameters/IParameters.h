// The registry of all parameter stores of a device. Each thread selects the store that it works with.
#pragma once

#include <cstdint>
#include <mutex>

class IVirtualMemory;

class IParameters
{
public:
    virtual ~IParameters() = default;

    // Does not take ownership of `store`. Returns false if the id is already in use.
    virtual bool AddVirtualMemory(IVirtualMemory& store, std::uint32_t storeId) = 0;

    // Both functions select the active store of the calling thread. They throw std::runtime_error if the id or the name
    // is unknown.
    virtual IVirtualMemory& SelectVirtualMemory(std::uint32_t storeId) = 0;
    virtual IVirtualMemory& SelectVirtualMemoryByName(const IVirtualMemory& store) = 0;

    // If this thread has not selected a store, returns the first store that any thread selected. May return null.
    virtual IVirtualMemory* GetActiveVirtualMemory() const = 0;

    virtual std::uint32_t GetActiveVirtualMemoryID() const = 0;

    virtual IVirtualMemory& GetVirtualMemory(std::uint32_t storeId) const = 0;

    // Lock this mutex for work on several parameters, such as building a request. To avoid deadlocks, lock this mutex
    // before the UI manager's lock. While holding this mutex, don't wait for other threads, the frame application or
    // another DTM.
    virtual std::recursive_mutex* GetLock() const = 0;
};
