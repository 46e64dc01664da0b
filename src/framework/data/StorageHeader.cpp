#include "framework/data/StorageHeader.h"

#include "framework/data/StreamWrapper.h"

static constexpr std::u16string_view c_marker = u"786733B6-1A38-4008-8279-35199C31106C";

void CStorageHeader::Write(CStreamWrapper& stream)
{
    m_version = c_currentVersion;
    stream.WriteString(c_marker);
    stream.WriteDWORD(m_version);
    stream.WriteDWORD(m_persistentObjectCount);
}

void CStorageHeader::Read(CStreamWrapper& stream)
{
    stream.StoreSeekPointer();
    Text marker;
    try {
        marker = stream.ReadString();
    } catch (...) {
        // No header could be read, so the code below treats the data set as version 0.
    }
    if (marker != c_marker) {
        m_version = 0;
        stream.RestoreSeekPointer();
        return;
    }
    m_version = stream.ReadDWORD();
    m_persistentObjectCount = stream.ReadDWORD();
}
