// LogFile lets tests read what this process has logged since the object was created. Traces are not logged.
#pragma once

#include "framework/base/Logger.h"
#include "platform/Settings.h"

#include <gtest/gtest.h>

#include <regex>
#include <string>

class LogFile
{
public:
    LogFile()
    {
        const Text configuration = u"<Configuration outFile='" + Files::ToText(m_file) + u"' logLevel='3'/>";
        EXPECT_TRUE(GetLogger().Configure(configuration));
        m_startOffset = ReadFile().size();
    }

    // Returns the log exactly as it was written to the file.
    std::string RawText() const { return ReadFile().substr(m_startOffset); }

    // Returns the log without times, thread ids and carriage returns.
    std::string Records() const
    {
        static const std::regex stamp(R"(\[[-0-9]{10} [ 0-9:.]{12}\] \[TID=[0-9]+\] |\r)");
        return std::regex_replace(RawText(), stamp, "");
    }

    // Returns the log without source locations, times, thread ids and carriage returns.
    std::string Messages() const
    {
        static const std::regex location(R"([^\n]*\(src/[^\n]*:[0-9]+\)\n)");
        return std::regex_replace(Records(), location, "");
    }

private:
    std::string ReadFile() const
    {
        std::error_code error;
        const std::vector<std::uint8_t> bytes = Files::Read(m_file, error);
        EXPECT_FALSE(error) << error.message();
        return {bytes.begin(), bytes.end()};
    }

    const std::filesystem::path m_file = Settings::HomeFolder() / "dtm.log";
    std::size_t m_startOffset = 0;
};
