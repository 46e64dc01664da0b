// The log of the process. It is silent until Configure names a file and a level.
#pragma once

#include "framework/base/LogOutput.h"
#include "framework/base/SourceLocation.h"

#include <atomic>
#include <cstdint>
#include <mutex>

enum class LogLevel : std::int32_t
{
    Error = 1,
    Warning,
    Info,
    Trace,
    LibraryTrace // Each call of the frame.
};

LogLevel TextToLogLevel(std::u16string_view name); // "LOG_LEVEL_INFO"; Error for an unknown name.

class CLogger
{
public:
    // Writes a record; `tag` names the DTM, if there is one. False if it was dropped. Never throws.
    bool Log(LogLevel level, std::u16string_view tag, const SourceLocation& location, std::u16string_view message,
             std::u16string_view detail = {}) noexcept;

    bool LogLine(std::u16string_view text); // At any level.

    // Whether a record of this level would be written. For messages that cost time to build.
    bool IsOn(LogLevel level) const { return m_enabled && level <= m_maximum; }

    // Reads <Configuration outFile='...' truncate='1' logLevel='LOG_LEVEL_INFO'/>; the level may be a number, too.
    // Without a file the records go to stderr. The first configuration that succeeds stays for good. Answers whether
    // the log is on.
    bool Configure(std::u16string_view configuration) noexcept;

private:
    void Write(std::u16string_view record);

    std::atomic<bool> m_enabled = false;
    std::atomic<LogLevel> m_maximum = LogLevel::Warning;

    std::mutex m_mutex; // Guards the output. Innermost of all locks: other classes log while they hold theirs.
    LogOutput m_output{u"\r\n"};
};

CLogger& GetLogger();
