// The log of the multiplexer's events that the user has acknowledged, a file of its own. It is silent until it is
// configured.
#pragma once

#include "framework/base/LogOutput.h"

#include <mutex>

class CEventLogger
{
public:
    // Reads <Configuration outFile='...' truncate='1'/>. Without a file the lines go to stderr. The first configuration
    // that succeeds stays for good. Answers whether the log is on.
    bool Configure(std::u16string_view configuration) noexcept;

    bool LogLine(std::u16string_view text); // False if the log is off.

private:
    std::mutex m_mutex; // Guards all below. The logger's lock may be taken inside.
    bool m_enabled = false;
    LogOutput m_output{u"\n"};
};
