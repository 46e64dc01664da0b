// The log that all DTMs in the process share. Writes nothing until Configure() has succeeded.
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
    LibraryTrace // Also logs each call from the frame.
};

// Converts a name such as "LOG_LEVEL_INFO" to a log level. Unknown names become LogLevel::Error.
LogLevel TextToLogLevel(std::u16string_view name);

class CLogger
{
public:
    // `tag` is the DTM's name, or empty.
    bool Log(LogLevel level, std::u16string_view tag, const SourceLocation& location, std::u16string_view message,
             std::u16string_view detail = {}) noexcept;

    bool LogLine(std::u16string_view text); // Writes the text regardless of the log level.

    // Check this before building an expensive message.
    bool IsLevelEnabled(LogLevel level) const { return m_enabled && level <= m_maximumLevel; }

    // Enables the log, for example with <Configuration outFile='...' truncate='1' logLevel='LOG_LEVEL_INFO'/>. Once the
    // log is enabled, further calls are ignored.
    bool Configure(std::u16string_view configuration) noexcept;

private:
    void Write(std::u16string_view record);

    std::atomic<bool> m_enabled = false;
    std::atomic<LogLevel> m_maximumLevel = LogLevel::Warning;

    // Guards m_output. While you hold this mutex, do not call any class that may log. Otherwise, there could be a
    // deadlock, because other classes log while they hold their own mutexes.
    std::mutex m_mutex;
    LogOutput m_output{u"\r\n"};
};

CLogger& GetLogger();
