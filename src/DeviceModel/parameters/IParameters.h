// The registry of a device's parameter stores. Each store has an id. Each thread selects the store that it works with,
// which is called the active store of the thread.
#pragma once

#include <cstdint>
#include <mutex>

class IVirtualMemory;

class IParameters
{
public:
    virtual ~IParameters() = default;

    // Returns false if the id is already in use. Does not take ownership of the store.
    virtual bool AddVirtualMemory(IVirtualMemory& store, std::uint32_t id) = 0;

    // Select the active store of the calling thread. Throw an exception if the registry does not contain the store.
    // SelectVirtualMemoryByName uses only the name of `store` to find the registered store.
    //
    // A thread that has not selected a store uses the store that was selected first by any thread.
    virtual IVirtualMemory& SelectVirtualMemory(std::uint32_t id) = 0;
    virtual IVirtualMemory& SelectVirtualMemoryByName(const IVirtualMemory& store) = 0;

    virtual IVirtualMemory* GetActiveVirtualMemory() const = 0; // Returns null if no thread has selected a store.

    // Finds the active store by its name and returns its id. If several stores have this name, returns the lowest id.
    virtual std::uint32_t GetActiveVirtualMemoryID() const = 0;

    virtual IVirtualMemory& GetVirtualMemory(std::uint32_t id) const = 0;

    // Returns the lock that protects a sequence of operations on the stores from other threads. Acquire this lock
    // before the lock of the UI manager and before the locks of the stores. While you hold it, never wait for another
    // thread, and never call the frame or another DTM.
    virtual std::recursive_mutex* GetLock() const = 0;
};
