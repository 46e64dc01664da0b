// Keeps the library whose code made it in use: objects, event sinks and running threads hold one.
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

    // Hidden like its callers, so that every library has a counter of its own.
    [[gnu::visibility("hidden")]] static std::atomic<int>& Count()
    {
        static std::atomic<int> count = 0;
        return count;
    }

    std::atomic<int>& m_count; // That of the library that made the first copy, wherever this one is.
};
