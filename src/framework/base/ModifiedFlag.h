// Records whether an object has been modified since it was last saved. Thread-safe like std::atomic<bool>, but
// copyable.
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
