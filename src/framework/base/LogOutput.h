// Writes log records to a file, or to stderr if no file is configured. Not thread-safe.
#pragma once

#include "platform/Files.h"

#include <optional>

class XmlDocument;

class LogOutput
{
public:
    // `lineEnd` replaces each "\n" in the log file.
    explicit LogOutput(std::u16string_view lineEnd) : m_lineEnd(lineEnd) {}

    // Opens the file named in <Configuration outFile='...' truncate='1'/>, if any. Throws std::system_error on failure.
    void Open(const XmlDocument& configuration);
    void Write(std::u16string_view record); // Adds the time and the thread id.

private:
    const std::u16string_view m_lineEnd;
    std::optional<FileAppender> m_file;
};
