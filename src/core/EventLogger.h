// A separate log file for the multiplexer events that the user has acknowledged. The log is off until it is configured.
#pragma once

#include "framework/base/LogOutput.h"

#include <mutex>

class CEventLogger
{
public:
    // Reads <Configuration outFile='...' truncate='1'/>. Without `outFile` the log is written to stderr. After the
    // first successful call, further calls have no effect. Returns whether the log is on.
    bool Configure(std::u16string_view configuration) noexcept;

    bool LogLine(std::u16string_view text); // Returns false if the log is off.

private:
    std::mutex m_mutex; // Guards the members below. The DTM's logger may lock its mutex while this one is held.
    bool m_enabled = false;
    LogOutput m_output{u"\n"};
};
