// Writes log records to a file, or to stderr if no file is configured. Adds the time and the thread id to the beginning
// of each record: "[2009-03-02  9:05:03.007] [TID=12] ". Not thread-safe: the owner must synchronize the calls.
#pragma once

#include "platform/Files.h"

#include <optional>

class XmlDocument;

class LogOutput
{
public:
    // `lineEnd` is written to the file instead of "\n".
    explicit LogOutput(std::u16string_view lineEnd) : m_lineEnd(lineEnd) {}

    // Reads a configuration such as <Configuration outFile='...' truncate='1'/>, and opens the file if there is one.
    // Throws std::system_error if the file cannot be opened.
    void Open(const XmlDocument& configuration);
    void Write(std::u16string_view record);

private:
    const std::u16string_view m_lineEnd;
    std::optional<RecordFile> m_file;
};
