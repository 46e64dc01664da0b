// Marks a library as in use, so that DllCanUnloadNow returns S_FALSE. The lock counts for the library whose code
// creates it. COM objects, event sinks and running threads have a ModuleLock.
#pragma once

#include <atomic>

class ModuleLock
{
public:
    [[gnu::visibility("hidden")]] ModuleLock() : ModuleLock(Count()) {}
    ModuleLock(const ModuleLock& other) : ModuleLock(other.m_count) {}
    ModuleLock& operator=(const ModuleLock&) = delete;
    ~ModuleLock() { --m_count; }

    [[gnu::visibility("hidden")]] static bool IsInUse() { return Count() != 0; }

private:
    explicit ModuleLock(std::atomic<int>& count) : m_count(count) { ++m_count; }

    // Hidden like the functions that call it, so that every library has its own counter.
    [[gnu::visibility("hidden")]] static std::atomic<int>& Count()
    {
        static std::atomic<int> count = 0;
        return count;
    }

    // The counter of the library that created the first lock. Copies use the same counter, even in other libraries.
    std::atomic<int>& m_count;
};
