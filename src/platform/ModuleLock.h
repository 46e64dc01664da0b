// Keeps a library in use: while a ModuleLock exists, DllCanUnloadNow returns S_FALSE for the library whose code has
// created the lock. COM objects, event sinks and running threads have a ModuleLock.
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

    // The counter of the library that created this lock. A copy of the lock uses the same counter, even if another
    // library makes the copy.
    std::atomic<int>& m_count;
};
