// The registry of all parameter stores of a device. Each thread selects the store that it works with.
#pragma once

#include <cstdint>
#include <mutex>

class IVirtualMemory;

class IParameters
{
public:
    virtual ~IParameters() = default;

    // Returns false if the id is already in use. The caller still owns the store, and must keep it alive as long as the
    // registry is used.
    virtual bool AddVirtualMemory(IVirtualMemory& store, std::uint32_t storeId) = 0;

    // Selects the active store of the calling thread. Throws std::runtime_error if the id is unknown.
    virtual IVirtualMemory& SelectVirtualMemory(std::uint32_t storeId) = 0;

    // Selects the registered store that has the same name as `store`. `store` itself does not have to be registered.
    virtual IVirtualMemory& SelectVirtualMemoryByName(const IVirtualMemory& store) = 0;

    // Returns the store that the calling thread selected. If it has not selected one, returns the first store that any
    // thread selected, or null if there is none.
    virtual IVirtualMemory* GetActiveVirtualMemory() const = 0;

    // Returns the id of the active store. The store is looked up by name, so store names should be unique.
    virtual std::uint32_t GetActiveVirtualMemoryID() const = 0;

    virtual IVirtualMemory& GetVirtualMemory(std::uint32_t storeId) const = 0;

    // The lock for work on parameters that takes several steps, such as building a request. To avoid deadlocks, take
    // this lock before the UI manager's lock. While holding this lock, don't wait for other threads, the frame or
    // another DTM.
    virtual std::recursive_mutex* GetLock() const = 0;
};
