// Tests printing while the DTM is busy, for example during one of its calls to the frame.
#include "tests/core/InstalledDtm.h"

#include "fdt/DtmNotification.h"
#include "fdt/IDtmDocumentation.h"
#include "fdt/IParameterAccess.h"
#include "fdt/UserInterfaces.h"
#include "framework/base/LanguageSupport.h"
#include "platform/MessageReceiver.h"

#include <algorithm>

using namespace HartCommand;
using namespace std::chrono_literals;

namespace {

constexpr std::uint8_t c_accessRestricted = 16;

class Printing : public InstalledDtm
{
protected:
    bool SubmitRequest(EditRequestKind kind, std::u16string_view text)
    {
        VARIANT_BOOL isAccepted = VARIANT_FALSE;
        const auto parameters = frame->GetEntry(u"T1").dtm.As<IParameterAccess>();
        EXPECT_EQ(parameters->ManageEditSession(c_onlineStoreId, static_cast<std::int32_t>(kind), Bstr(text).Get(),
                                                &isAccepted),
                  S_OK);
        return isAccepted == VARIANT_TRUE;
    }

    void GoOnlineWithControl()
    {
        GoOnline();
        frame->OpenControl(u"T1", c_onlineControlProgId, u"u1");
        EXPECT_TRUE(SubmitRequest(EditRequestKind::BeginEditSession, u""));
        frame->WaitForCall(NotificationLinePrefix(u"u1", DtmNotification::ConsistencyUploadHasEnded, u"success"));
        plant.TakeExchanges();
    }

    // Returns a printable report of the values in the multiplexer, or an empty string on failure.
    Text Print()
    {
        const Bstr call(u"<FDT xmlns='x-schema:DTMFunctionCallSchema.xml' xmlns:func='x-schema:DTMFunctionsSchema.xml'>"
                        u"<FDTFunctionCall func:functionId='3'/></FDT>");
        return GetText(&IDtmDocumentation::GetDocumentation, call.Get());
    }

    // Calls Print() during the next call to `peer` whose log line contains `text`. Stores the result in `document`.
    void PrintDuringCall(Peer& peer, const Text& text)
    {
        document = std::nullopt;
        peer.SetCallListener([this, text, hasPrinted = false](const PeerCall& call) mutable {
            if (hasPrinted || call.ToLogLine().find(text) == Text::npos) return;
            hasPrinted = true;
            document = Print();
        });
    }

    int CountPrintErrors() { return Count(frame->TakeCalls(), u"OnErrorMessage(T1, Nothing can be printed"); }

    std::optional<Text> document;
};

} // namespace

TEST_F(Printing, WorksWhileTheFrameHandlesOnPrint)
{
    GoOnlineWithControl();
    PrintDuringCall(*frame.Get(), u"OnPrint");
    EXPECT_TRUE(SubmitRequest(EditRequestKind::PrintDtmFunction, u"3"));
    frame->WaitForCall(u"OnPrint");
    ASSERT_TRUE(document);
    EXPECT_NE(*document, u"");
}

TEST_F(Printing, WorksWhileTheFrameHandlesAStateNotification)
{
    for (const auto state : {u"goingOnline", u"online"}) {
        PrintDuringCall(*frame.Get(), u"CurrentState fdt:dtmStateMachine=\"" + Text(state));
        GoOnline();
        PumpMessagesExceptInput(); // Sends the DTM's state notification if it is still in this thread's queue.
        ASSERT_TRUE(document);
        EXPECT_NE(*document, u"");
        frame->ReleaseCommunication(u"T1");
        frame->TakeCalls();
    }
}

// The command worker cannot create the report while it is calling the parent DTM. Printing must then fail at once.
TEST_F(Printing, IsRejectedImmediatelyWhileTheCommandWorkerIsCallingTheParent)
{
    GoOnline();
    PrintDuringCall(*parent.Get(), u"parent.TransactionRequest");
    ExpectedCall request(*frame->Log(), u"parent.TransactionRequest");
    EXPECT_TRUE(SubmitRequest(EditRequestKind::ReadParameter, u"19"));
    request.Wait();
    EXPECT_EQ(document, u"");
    EXPECT_EQ(CountPrintErrors(), 1);
    EXPECT_NE(Print(), u"");
}

TEST_F(Printing, DoesNotWaitForeverForAParentThatDoesNotRespond)
{
    GoOnlineWithControl();
    parent->SetResponseTiming(ResponseTiming::OnDemand);
    Clock::Sleep(11s);
    parent->SetCallListener([isFirst = true](const PeerCall&) mutable {
        if (std::exchange(isFirst, false)) Clock::Sleep(2min);
    });
    EXPECT_EQ(Print(), u"");
    EXPECT_EQ(CountPrintErrors(), 1);

    // The command worker is still waiting for the parent's response, so Print() must give up after 5 seconds. While
    // Print() waits, it handles the message posted here, which advances the test clock by 6 seconds.
    MessageReceiver later;
    later.Post([] { Clock::Sleep(6s); });
    EXPECT_EQ(Print(), u"");
    EXPECT_EQ(CountPrintErrors(), 1);

    parent->SetResponseTiming(ResponseTiming::AfterReturn);
    EXPECT_TRUE(parent->RespondToOldestRequest());
    EXPECT_NE(Print(), u"");
}

// The DTM must read all values before it prints. It must send each command once, even if the multiplexer rejects the
// command.
TEST_F(Printing, SendsEachCommandOnce)
{
    GoOnlineWithControl();
    plant.SetResponse(Multiplexer::c_self, ReadAdditionalStatus, Multiplexer::Response{c_accessRestricted});
    EXPECT_NE(Print(), u"");
    std::vector<std::uint8_t> commands = TakeCommandNumbers(Multiplexer::c_self);
    std::ranges::sort(commands);
    EXPECT_EQ(std::ranges::adjacent_find(commands), commands.end()) << testing::PrintToString(commands);
    for (const std::uint8_t command : {ReadAdditionalStatus, ReadFrameCounts, ReadMuxConfiguration})
        EXPECT_TRUE(std::ranges::binary_search(commands, command)) << int{command};
}
