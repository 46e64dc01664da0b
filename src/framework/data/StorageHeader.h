// The header of a data set. It contains the format version, so that the DTM can read data sets of all versions. The
// oldest data sets have no header.
#pragma once

#include <cstdint>

class CStreamWrapper;

class CStorageHeader
{
public:
    void Write(CStreamWrapper& stream);

    // If the data set has no header, sets the version to 0 and restores the position of the stream.
    void Read(CStreamWrapper& stream);

    std::uint32_t GetVersion() const { return m_version; }
    std::uint32_t GetObjectCount() const { return m_objectCount; }
    void SetObjectCount(std::uint32_t count) { m_objectCount = count; }

private:
    static constexpr std::uint32_t c_currentVersion = 4;

    std::uint32_t m_version = c_currentVersion;
    std::uint32_t m_objectCount = 0;
};
