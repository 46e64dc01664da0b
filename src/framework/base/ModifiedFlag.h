// Whether something has changed since it was last saved. Any thread may ask and set it; a copy takes the value over.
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
