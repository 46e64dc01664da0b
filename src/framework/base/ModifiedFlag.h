// A thread-safe flag that is set if something has changed since it was last saved. Unlike std::atomic, the flag can be
// copied.
#pragma once

#include <atomic>

class ModifiedFlag
{
public:
    ModifiedFlag(bool isSet) : m_isSet(isSet) {}
    ModifiedFlag(const ModifiedFlag& other) : m_isSet(other.m_isSet.load()) {}
    ModifiedFlag& operator=(const ModifiedFlag& other)
    {
        m_isSet = other.m_isSet.load();
        return *this;
    }
    operator bool() const { return m_isSet; }

private:
    std::atomic<bool> m_isSet;
};
