/*
 * Puts the local time and thread id before each record and sends it to the configured file, or to
 * the debug output until Open() has found a file name.
 */
#include "framework/base/LogOutput.h"

#include "framework/base/XMLUtilities.h"
#include "platform/Clock.h"
#include "platform/DebugOutput.h"
#include "platform/Format.h"
#include "platform/Thread.h"

void LogOutput::Open(const XmlDocument& configuration)
{
    const XmlNode file = configuration.SelectOne(u"//Configuration/@outFile");
    if (!file) return;
    // Only the exact text "1" turns this on.
    const bool truncate = CXMLUtilities::GetNodeValue(configuration, u"//@truncate") == u"1";
    m_file.emplace(Files::Resolve(file.InnerText(), {}), truncate);
}

void LogOutput::Write(std::u16string_view record)
{
    const Clock::LocalTime now = Clock::GetLocalTime();
    const Text stamped = Format(u"[%04d-%02d-%02d %2d:%02d:%02d.%03d] [TID=%lu] ", now.year, now.month, now.day,
                                now.hour, now.minute, now.second, now.millisecond, Thread::CurrentId())
                             .append(record);
    if (!m_file) {
        WriteDebugOutput(stamped);
        return;
    }

    // Only the file gets m_lineEnd; the debug output above receives "\n" unchanged. The stamp
    // appears once per record, not on each of its lines.
    Text lines;
    for (const char16_t c : stamped) {
        if (c == u'\n')
            lines += m_lineEnd;
        else
            lines += c;
    }
    m_file->Write(lines);
}
