#include "core/EventLogger.h"

#include "framework/base/XMLLoader.h"

bool CEventLogger::Configure(std::u16string_view configuration) noexcept
{
    const std::scoped_lock lock(m_mutex);
    if (m_enabled) return true;
    try {
        m_output.Open(CXMLLoader().LoadFromString(configuration, false));
        m_enabled = true;
    } catch (...) { // Leave the log closed if the configuration is invalid or the file cannot be opened.
    }
    return m_enabled;
}

bool CEventLogger::LogLine(std::u16string_view text)
{
    const std::scoped_lock lock(m_mutex);
    if (m_enabled) m_output.Write(Text(text) + u"\n");
    return m_enabled;
}
