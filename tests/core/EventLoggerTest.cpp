/*
 * Checks the event logger through the files and the stderr output that it produces. A logger
 * writes nothing until Configure() succeeds, and the first successful configuration stays in
 * force. The tests build small XML configurations, log a line and compare the raw output.
 */
#include "core/EventLogger.h"

#include "platform/Clock.h"
#include "platform/Settings.h"
#include "platform/Thread.h"

#include <gtest/gtest.h>

namespace {

Text Configuration(const std::filesystem::path& file, std::u16string_view otherAttributes = {})
{
    return u"<Configuration outFile='" + Files::ToText(file) + u"' " + Text(otherAttributes) + u"/>";
}

std::string ReadLogFile(const std::filesystem::path& file)
{
    std::error_code error;
    const std::vector<std::uint8_t> bytes = Files::Read(file, error);
    EXPECT_FALSE(error) << error.message();
    return {bytes.begin(), bytes.end()};
}

} // namespace

TEST(EventLogger, WritesLinesWithTimeAndThread)
{
    // Fixing the clock makes the prefix predictable: hour 9 is padded with a space, and 7
    // milliseconds become 007.
    const TestClock clock({2009, 3, 2, 9, 5, 3, 7});
    const std::filesystem::path file = Settings::HomeFolder() / "events.log";
    const std::string prefix = "[2009-03-02  9:05:03.007] [TID=" + std::to_string(Thread::CurrentId()) + "] ";

    // This earlier content must disappear, because the first configuration asks for truncation.
    FileAppender(file, true).Write(u"old");
    CEventLogger logger;
    EXPECT_TRUE(logger.Configure(Configuration(file, u"truncate='1'")));
    EXPECT_TRUE(logger.LogLine(u"x"));
    EXPECT_EQ(ReadLogFile(file), prefix + "x\n");

    // Without the truncate attribute, a second logger must append, even while the first one still
    // exists.
    CEventLogger next;
    EXPECT_TRUE(next.Configure(Configuration(file)));
    EXPECT_TRUE(next.LogLine(u"Füllstand"));
    EXPECT_EQ(ReadLogFile(file), prefix + "x\n" + prefix + "Füllstand\n");
}

TEST(EventLogger, IsDisabledUntilConfiguredAndKeepsTheFirstConfiguration)
{
    CEventLogger logger;
    EXPECT_FALSE(logger.LogLine(u"early"));
    EXPECT_FALSE(logger.Configure(u"no document"));
    // A failed attempt must not count as the first configuration, or the valid one below would be
    // ignored.
    EXPECT_FALSE(logger.Configure(Configuration(Settings::HomeFolder() / "missing folder/events.log")));
    EXPECT_FALSE(logger.LogLine(u"early"));

    EXPECT_TRUE(logger.Configure(u"<Configuration/>")); // Without a file, the log is written to stderr.
    // The logger already has a configuration, so it ignores this one.
    EXPECT_TRUE(logger.Configure(Configuration(Settings::HomeFolder() / "second.log")));
    // Configure() returns true even when it ignores its argument, so only the absent file shows
    // that nothing changed.
    EXPECT_FALSE(Files::Exists(Settings::HomeFolder() / "second.log"));
    testing::internal::CaptureStderr();
    EXPECT_TRUE(logger.LogLine(u"x"));
    // The clock is not fixed here, so only the end of the line is compared.
    EXPECT_TRUE(testing::internal::GetCapturedStderr().ends_with("] x\n"));
}
