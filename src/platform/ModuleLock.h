// Keeps a library loaded: as long as one of its ModuleLocks exists, its DllCanUnloadNow returns S_FALSE.
#pragma once

#include <atomic>

// Each COM object, event sink and running thread holds a ModuleLock, because it still needs the code of its library.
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

    // The counter of the library that this lock keeps loaded. A copy of the lock uses the same counter, even if another
    // library makes the copy.
    std::atomic<int>& m_libraryLockCount;
};
