// The header of a saved data set. The oldest data sets have no header.
#pragma once

#include <cstdint>

class CStreamWrapper;

class CStorageHeader
{
public:
    void Write(CStreamWrapper& stream);

    // If there is no header, sets the version to 0 and restores the stream position.
    void Read(CStreamWrapper& stream);

    std::uint32_t GetVersion() const { return m_version; }
    std::uint32_t GetObjectCount() const { return m_persistentObjectCount; }
    void SetObjectCount(std::uint32_t count) { m_persistentObjectCount = count; }

private:
    static constexpr std::uint32_t c_currentVersion = 4;

    std::uint32_t m_version = c_currentVersion;
    std::uint32_t m_persistentObjectCount = 0; // The number of IPersistence objects in the data set.
};
