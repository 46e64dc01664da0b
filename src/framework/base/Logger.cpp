#include "framework/base/Logger.h"

#include "framework/base/XMLLoader.h"
#include "platform/Numbers.h"

#include <stdexcept>

LogLevel TextToLogLevel(std::u16string_view name)
{
    if (name == u"LOG_LEVEL_LIBRARY_TRACE") return LogLevel::LibraryTrace;
    if (name == u"LOG_LEVEL_TRACE") return LogLevel::Trace;
    if (name == u"LOG_LEVEL_INFO") return LogLevel::Info;
    if (name == u"LOG_LEVEL_WARNING") return LogLevel::Warning;
    return LogLevel::Error;
}

// Converts the name or the number of a log level, such as "LOG_LEVEL_INFO" or "3".
static LogLevel ParseLogLevel(std::u16string_view text)
{
    try {
        const auto number = ParseNumber<std::uint32_t>(text);
        if (number >= 1 && number <= 5) return static_cast<LogLevel>(number);
    } catch (const std::exception&) { // `text` is not a number, so it must be a name.
    }
    return TextToLogLevel(text);
}

bool CLogger::Log(LogLevel level, std::u16string_view tag, const SourceLocation& location, std::u16string_view message,
                  std::u16string_view detail) noexcept
try {
    if (!IsLevelEnabled(level)) return false;

    Text record = u"Level: " + NumberToText(static_cast<std::int32_t>(level));
    if (!tag.empty()) record.append(u", ").append(tag);
    record.append(u"\n").append(location.ToText());
    record.append(u"\n").append(message);
    record.append(u"\n").append(detail).append(u"\n");
    Write(record);
    return true;
} catch (...) {
    return false; // The caller's work matters more than the log entry, so ignore the error.
}

bool CLogger::LogLine(std::u16string_view text)
{
    if (!m_enabled) return false;
    Write(Text(text) + u"\n");
    return true;
}

void CLogger::Write(std::u16string_view record)
{
    const std::scoped_lock lock(m_mutex);
    m_output.Write(record);
}

bool CLogger::Configure(std::u16string_view configuration) noexcept
try {
    if (m_enabled) return true;
    const XmlDocument document = CXMLLoader().LoadFromString(configuration, false);

    const std::scoped_lock lock(m_mutex);
    if (m_enabled) return true;
    m_output.Open(document);
    if (const XmlNode level = document.SelectOne(u"//Configuration/@logLevel"))
        m_maximumLevel = ParseLogLevel(level.InnerText());
    m_enabled = true;
    return true;
} catch (...) {
    return m_enabled; // This call failed, but another thread may have enabled the log.
}

CLogger& GetLogger()
{
    static CLogger& logger = *new CLogger;
    return logger;
}
