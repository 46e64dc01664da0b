// Keeps the library whose code made it in use: objects, event sinks and running threads hold one.
#pragma once

#include <atomic>

class ModuleLock
{
public:
    ModuleLock() { ++Count(); }
    ModuleLock(const ModuleLock&) { ++Count(); }
    ModuleLock& operator=(const ModuleLock&) = default;
    ~ModuleLock() { --Count(); }

    static bool IsInUse() { return Count() != 0; }

private:
    // Hidden, so that every library has a counter of its own.
    [[gnu::visibility("hidden")]] static std::atomic<int>& Count()
    {
        static std::atomic<int> count = 0;
        return count;
    }
};
