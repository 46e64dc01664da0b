// What a data set begins with, so that later versions can read it. The oldest data sets have none.
#pragma once

#include <cstdint>

class CStreamWrapper;

class CStorageHeader
{
public:
    void Write(CStreamWrapper& stream);
    void Read(CStreamWrapper& stream); // Version 0, and no byte read, if there is none.

    std::uint32_t GetVersion() const { return m_version; }
    std::uint32_t GetObjectCount() const { return m_objectCount; }
    void SetObjectCount(std::uint32_t count) { m_objectCount = count; }

private:
    static constexpr std::uint32_t c_currentVersion = 4;

    std::uint32_t m_version = c_currentVersion;
    std::uint32_t m_objectCount = 0;
};
