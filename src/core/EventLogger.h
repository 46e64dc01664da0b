// A separate log file for the multiplexer events that the user has acknowledged.
#pragma once

#include "framework/base/LogOutput.h"

#include <mutex>

class CEventLogger
{
public:
    // Opens the log file, unless it is already open. `configuration` has this form:
    // <Configuration outFile='...' truncate='1'/>
    bool Configure(std::u16string_view configuration) noexcept;

    bool LogLine(std::u16string_view text); // Returns false if the log is not open.

private:
    std::mutex m_mutex; // Guards the members below.
    bool m_enabled = false;
    LogOutput m_output{u"\n"};
};
