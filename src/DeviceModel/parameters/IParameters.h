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

    // Like SelectVirtualMemory(), but selects the registered store that has the same name as `store`.
    virtual IVirtualMemory& SelectVirtualMemoryByName(const IVirtualMemory& store) = 0;

    // Returns the store that the calling thread selected, or the first store that any thread selected if this thread
    // has not selected one. Returns null if no thread has selected a store yet.
    virtual IVirtualMemory* GetActiveVirtualMemory() const = 0;

    // Returns the id of the active store. If two stores have the same name, this may return the id of the wrong one.
    virtual std::uint32_t GetActiveVirtualMemoryID() const = 0;

    virtual IVirtualMemory& GetVirtualMemory(std::uint32_t storeId) const = 0;

    // Take this lock before the UI manager's lock, never after it. While you hold it, don't wait for other threads, the
    // frame (host application) or another DTM.
    virtual std::recursive_mutex* GetLock() const = 0;
};
