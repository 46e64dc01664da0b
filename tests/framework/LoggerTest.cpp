/*
 * Checks which records a CLogger accepts, where it writes them, and that records stay whole when
 * threads log together. The configuration tests use their own CLogger objects, because a logger
 * keeps its first valid configuration. The thread and id tests read the shared logger through
 * LogFile.
 */
#include "framework/base/Logger.h"

#include "framework/base/IdGenerator.h"
#include "tests/framework/LogFile.h"

#include <thread>

namespace {

// A file that cannot be read gives an empty string, so a check for emptiness alone does not prove
// that the file exists.
std::string Read(const std::filesystem::path& file)
{
    std::error_code ignored;
    const std::vector<std::uint8_t> bytes = Files::Read(file, ignored);
    return {bytes.begin(), bytes.end()};
}

Text Configuration(const std::filesystem::path& file, std::u16string_view otherAttributes)
{
    return u"<Configuration outFile='" + Files::ToText(file) + u"' " + Text(otherAttributes) + u"/>";
}

} // namespace

TEST(Logger, WritesRecordsUpToItsLevel)
{
    const struct
    {
        std::u16string_view configured;
        int highest;
    } cases[] = {
        {u"", 2},
        {u"logLevel='LOG_LEVEL_TRACE'", 4},
        {u"logLevel='log_level_trace'", 1},
        {u"logLevel='LOG_LEVEL_LIBRARY_TRACE'", 5},
        {u"logLevel='3'", 3},
        {u"logLevel='0'", 1},
        {u"logLevel='9'", 1},
        {u"logLevel=''", 1},
    };
    // A missing level means 2, but an unknown, empty or out-of-range one means 1. Names are
    // case-sensitive. With a highest level of 2, Log returns true for levels 1 and 2 and false for
    // 3 to 5.
    for (const auto& [configured, highest] : cases) {
        CLogger logger;
        ASSERT_TRUE(logger.Configure(Configuration(Settings::HomeFolder() / "level.log", configured)));
        for (int level = 1; level <= 5; ++level)
            EXPECT_EQ(logger.Log(static_cast<LogLevel>(level), {}, u"", u""), level <= highest) << ToUtf8(configured);
    }
}

TEST(Logger, KeepsItsFirstValidConfiguration)
{
    const std::filesystem::path first = Settings::HomeFolder() / "first.log",
                                second = Settings::HomeFolder() / "second.log";
    CLogger logger;
    EXPECT_FALSE(logger.LogLine(u"early"));
    // A failed configuration does not count as the first one, so the logger stays open for a valid
    // one.
    EXPECT_FALSE(logger.Configure(u"no document"));
    EXPECT_FALSE(logger.Configure(Configuration(Settings::HomeFolder() / "missing folder/a.log", u"")));
    EXPECT_FALSE(logger.Log(LogLevel::Error, {}, u"", u""));

    EXPECT_TRUE(logger.Configure(Configuration(first, u"")));
    // This call succeeds but changes nothing, so the second file is not even created.
    EXPECT_TRUE(logger.Configure(Configuration(second, u"")));
    EXPECT_TRUE(logger.LogLine(u"Größe"));
    EXPECT_TRUE(Read(first).ends_with("] Größe\r\n"));
    EXPECT_FALSE(Files::Exists(second));

    CLogger next;
    // Whether old content survives is decided in Configure, before anything is logged.
    EXPECT_TRUE(next.Configure(Configuration(first, u"truncate='0'")));
    EXPECT_NE(Read(first), "");
    CLogger last;
    EXPECT_TRUE(last.Configure(Configuration(first, u"truncate='1'")));
    EXPECT_EQ(Read(first), "");
}

TEST(Logger, WritesToStderrWithoutAFile)
{
    CLogger logger;
    ASSERT_TRUE(logger.Configure(u"<Configuration/>"));
    testing::internal::CaptureStderr();
    EXPECT_TRUE(logger.Log(LogLevel::Warning, u"TAG", Text(u"place"), u"message", u"detail"));
    EXPECT_TRUE(testing::internal::GetCapturedStderr().ends_with("] Level: 2, TAG\nplace\nmessage\ndetail\n"));
}

TEST(Logger, DoesNotMixRecordsOfDifferentThreads)
{
    const LogFile log;
    const auto write = [] {
        for (int i = 0; i < 200; ++i)
            GetLogger().Log(LogLevel::Info, {}, Text(u"place"), u"message", u"detail");
    };
    std::thread other(write);
    write();
    other.join();

    // Both threads write identical records, so their order does not matter, but a single line out
    // of place breaks the comparison.
    std::string expected;
    for (int i = 0; i < 400; ++i)
        expected += "Level: 3\nplace\nmessage\ndetail\n";
    EXPECT_EQ(log.Records(), expected);
}

TEST(IdGenerator, StartsWithTwoAndNeverReturnsZero)
{
    // These exact values require that nothing in the process has called GetId before.
    EXPECT_EQ(CIdGenerator::GetId(), 2U);
    EXPECT_EQ(CIdGenerator::GetId(), 3U);

    const LogFile log;
    // The first increment reaches the highest value. The second wraps to 0, logs that, and moves
    // on to 1.
    std::atomic<std::uint32_t> counter = 0xFFFFFFFE;
    EXPECT_EQ(CIdGenerator::IncrementSkippingZero(counter), 0xFFFFFFFFU);
    EXPECT_EQ(CIdGenerator::IncrementSkippingZero(counter), 1U);
    EXPECT_NE(log.Records().find("Id overflow -> 0"), std::string::npos);
}
