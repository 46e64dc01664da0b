/*
 * Throws errors of several kinds and checks both the CBaseException made from them and the record
 * written to the log. GetCaughtException, RethrowException and LogException get no exception
 * argument, so they work on the exception being handled and have to be called inside a catch
 * block. Further tests build a CBaseException directly and check its location, its formatting and
 * the information it leaves for COM callers.
 */
#include "framework/base/BaseException.h"

#include "framework/base/IBaseExceptionAdapter.h"
#include "framework/base/LanguageSupport.h"
#include "platform/Clock.h"
#include "platform/Thread.h"
#include "tests/framework/LogFile.h"

#include <functional>
#include <stdexcept>

namespace {

class ForeignError final : public IBaseExceptionAdapter
{
    std::uint16_t GetErrorCode() const override { return 2402; }
    Text GetLocation() const override { return u"Foreign::Call"; }
    Text GetDetailText() const override { return u"line busy"; }
};

// If `work` returns normally, the result is a default CBaseException, whose HasError() is false.
// Otherwise "here" becomes the first line of the location trace.
CBaseException Catch(const std::function<void()>& work)
{
    try {
        work();
    } catch (...) {
        return GetCaughtException(Text(u"here"));
    }
    return {};
}

} // namespace

TEST(BaseException, IsLoggedAsOneRecord)
{
    const LogFile log;
    // The clock is fixed so that the whole record can be compared: hour 9 is padded with a blank,
    // minute 5 and second 3 with a zero, and 7 milliseconds become ".007".
    const TestClock clock({2009, 3, 2, 9, 5, 3, 7});
    try {
        try {
            throw CBaseException(Text(u"S::A (F:1)"), BaseErrorCode::InvalidStateTransition, u"Running -> Online");
        } catch (...) {
            RethrowException(Text(u"S::B (F:2)"));
        }
    } catch (...) {
        LogException(u"TAG1");
    }
    // The location added by RethrowException stands above that of the original throw, so the trace
    // reads from the outermost catch block inwards.
    EXPECT_EQ(log.RawText(), "[2009-03-02  9:05:03.007] [TID=" + std::to_string(Thread::CurrentId()) +
                                 "] Level: 1, TAG1\r\n"
                                 "S::B (F:2)\r\n"
                                 "S::A (F:1)\r\n"
                                 "Invalid state transition\r\n"
                                 "Running -> Online\r\n");
}

TEST(BaseException, ContainsTheLineOfCodeThatCreatedIt)
{
    constexpr auto here = u"CLamp::TurnOn";
    // A string literal as location gets the file and line appended, whereas a Text, as in the
    // other tests, is taken unchanged.
    const CBaseException error(here, BaseErrorCode::Unknown);
    // The 2 is the distance from the line with __LINE__ up to the constructor call, so it must
    // change if lines are inserted between them.
    EXPECT_EQ(error.GetLocation(),
              u"CLamp::TurnOn (tests/framework/BaseExceptionTest.cpp:" + FromUtf8(std::to_string(__LINE__ - 2)) + u")");
}

TEST(BaseException, CanBeCreatedFromAnyThrownObject)
{
    const Text report =
        u"Report:\nDescription: lamp broken\nError Message: " + ComError(E_FAIL).Message() + u"\nSource: Lamp.Class\n";
    const struct
    {
        std::function<void()> work;
        int code;
        Text trace, errorText, detail;
        // The expected log record, without its first line. If the record contains the file and line of the catch
        // block, the test replaces them with "@".
        std::string record;
    } cases[] = {
        {[] { throw CBaseException(Text(u"there"), BaseErrorCode::InvalidKey, u"x"); }, 523, u"here\nthere",
         u"Invalid Key", u"x", "there\nInvalid Key\nx\n"},
        {[] {
             throw ComError(E_FAIL, ErrorInfo{{}, u"Lamp.Class", u"lamp broken"});
         },
         549, u"here", u"Catched COM wrapper exception", report, "@\nCOM exception\n" + ToUtf8(report) + "\n"},
        {[] { throw Text(u"no lamp"); }, 512, u"here", u"no lamp", u"", "@\nno lamp\n\n"},
        {[] { throw std::runtime_error("dark"); }, 550, u"here", u"Catched standard C++ exception", u"dark",
         "@\nC++ Exception\ndark\n"},
        {[] { throw ForeignError(); }, 2402, u"here\n", u"_not_found_", u"line busy",
         "Foreign::Call\nIBaseExceptionAdapter Exception, ErrorCode=2402\nline busy\n"},
        {[] { throw 7; }, 516, u"here", u"Unknwon error", u"", "@\nUnhandled Exception\n\n"},
    };
    const std::regex catchSite(R"( \(tests/framework/BaseExceptionTest.cpp:[0-9]+\))");
    for (const auto& each : cases) {
        const CBaseException error = Catch(each.work);
        EXPECT_TRUE(error.HasError());
        EXPECT_EQ(static_cast<int>(error.GetErrorCode()), each.code);
        EXPECT_EQ(error.GetLocation(), each.trace);
        EXPECT_EQ(error.GetErrorText(), each.errorText);
        EXPECT_EQ(error.GetDetailText(), each.detail);

        // A new log for each case keeps the records of earlier cases out of the comparison.
        const LogFile log;
        try {
            each.work();
        } catch (...) {
            LogException({});
        }
        EXPECT_EQ(std::regex_replace(log.Records(), catchSite, "@"), "Level: 1\n" + each.record);
    }
    EXPECT_FALSE(Catch([] {}).HasError());
}

TEST(BaseException, FillsPlaceholders)
{
    const CBaseException error(Text(u"trace"), u"text with %d", u"detail");
    // %m is replaced before %d, and only the first occurrence of each. So the %d that came in with
    // the error text takes the detail, while the %d and the second %m of the format stay.
    EXPECT_EQ(error.Format(u"%s|%m|%d|%m"), u"trace|text with detail|%d|%m");
}

TEST(BaseException, ProvidesErrorInformationForComCallers)
{
    const CBaseException error(u"S::A", BaseErrorCode::InvalidStateTransition);
    // The low 16 bits of the result carry the error code: 0x206 is 518.
    EXPECT_EQ(error.ReportComError({}, {}), MakeResult(0x80040206));

    const std::optional<ErrorInfo> info = TakeErrorInfo();
    ASSERT_TRUE(info);
    EXPECT_EQ(info->description, u"Invalid state transition");
    EXPECT_EQ(info->source, u"");
}
