// Where a log goes: a file or, without one, stderr. Each record gets its time and thread in front,
// "[2009-03-02  9:05:03.007] [TID=12] ". The log that owns it lets one thread at a time in.
#pragma once

#include "platform/Files.h"

#include <optional>

class XmlDocument;

class LogOutput
{
public:
    explicit LogOutput(std::u16string_view lineEnd) : m_lineEnd(lineEnd) {} // Of the file.

    // Opens the file that <Configuration outFile='...' truncate='1'/> names, if it names one. Throws std::system_error.
    void Open(const XmlDocument& configuration);
    void Write(std::u16string_view record);

private:
    const std::u16string_view m_lineEnd;
    std::optional<RecordFile> m_file;
};
