// A log file for the multiplexer events that the user has acknowledged, separate from the program's own log. Nothing is
// logged until Configure() succeeds.
#pragma once

#include "framework/base/LogOutput.h"

#include <mutex>

class CEventLogger
{
public:
    // Opens the log. `configuration` has the form <Configuration outFile='...' truncate='1'/>. Without `outFile`, the
    // log is written to stderr. Once the log is open, further calls have no effect. Returns true if the log is open.
    bool Configure(std::u16string_view configuration) noexcept;

    bool LogLine(std::u16string_view text); // Returns false if the log is not open.

private:
    std::mutex m_mutex; // Guards the members below. Always lock this mutex before CLogger's mutex.
    bool m_enabled = false;
    LogOutput m_output{u"\n"};
};
