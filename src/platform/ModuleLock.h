// Keeps a library loaded. DllCanUnloadNow() returns S_FALSE as long as the library has any locks.
#pragma once

#include <atomic>

// Every COM object and every running thread holds a ModuleLock, so that its library is not unloaded.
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

    // Counts the locks of the library that this lock keeps loaded. A copy of this lock keeps the same library loaded,
    // even if another library makes the copy.
    std::atomic<int>& m_libraryLockCount;
};
