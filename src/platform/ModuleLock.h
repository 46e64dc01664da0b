// Keeps a library loaded. DllCanUnloadNow() returns S_FALSE while one of the library's locks exists.
#pragma once

#include <atomic>

// Every COM object and running thread holds a ModuleLock, so that its library is not unloaded.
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

    // Belongs to the library that created the lock. Copies of the lock use the same counter, even in other libraries.
    std::atomic<int>& m_libraryLockCount;
};
