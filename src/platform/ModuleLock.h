// While a ModuleLock exists, DllCanUnloadNow returns S_FALSE for the library that created the lock, so the library
// stays loaded.
#pragma once

#include <atomic>

// COM objects, event sinks and running threads hold a ModuleLock to keep their library loaded.
class ModuleLock
{
public:
    [[gnu::visibility("hidden")]] ModuleLock() : ModuleLock(LibraryLockCount()) {}
    ModuleLock(const ModuleLock& other) : ModuleLock(other.m_libraryLockCount) {}
    ModuleLock& operator=(const ModuleLock&) = delete;
    ~ModuleLock() { --m_libraryLockCount; }

    [[gnu::visibility("hidden")]] static bool IsInUse() { return LibraryLockCount() != 0; }

private:
    explicit ModuleLock(std::atomic<int>& count) : m_libraryLockCount(count) { ++m_libraryLockCount; }

    // Hidden, so that every library has its own counter.
    [[gnu::visibility("hidden")]] static std::atomic<int>& LibraryLockCount()
    {
        static std::atomic<int> count = 0;
        return count;
    }

    // The counter of the library that this lock keeps loaded. Copies use the same counter, even if another library
    // makes them.
    std::atomic<int>& m_libraryLockCount;
};
