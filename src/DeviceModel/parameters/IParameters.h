// The parameter stores of a device, by their ids, and the one that is in use.
#pragma once

#include <cstdint>
#include <mutex>

class IVirtualMemory;

class IParameters
{
public:
    virtual ~IParameters() = default;

    // False if the id is taken. The registry does not own its stores.
    virtual bool AddVirtualMemory(IVirtualMemory& store, std::uint32_t id) = 0;

    // Each thread has an active store of its own, from its first selection to its end. A thread that has selected none
    // works on the store that was selected first. An unknown store throws and changes nothing.
    virtual IVirtualMemory& SelectVirtualMemory(std::uint32_t id) = 0;
    virtual IVirtualMemory& SelectVirtualMemoryByName(const IVirtualMemory& namesake) = 0;
    virtual IVirtualMemory* GetActiveVirtualMemory() const = 0; // Null before the first selection.
    virtual std::uint32_t GetActiveVirtualMemoryID() const = 0; // The lowest id of the stores with its name.

    virtual IVirtualMemory& GetVirtualMemory(std::uint32_t id) const = 0;

    // Joins several operations on the stores into one. It comes before the UI manager's lock and the stores' own.
    // Nobody waits for another thread or calls a peer while he holds it.
    virtual std::recursive_mutex* GetLock() const = 0;
};
