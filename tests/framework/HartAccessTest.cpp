#include "common/StringUtilities.h"
#include "framework/DTMStateMachine.h"
#include "framework/base/BaseException.h"
#include "framework/base/RegisteredInterface.h"
#include "framework/base/XMLLoader.h"
#include "framework/channels/IJobHandlerBase.h"
#include "framework/communication/CommunicationProvider.h"
#include "framework/communication/HARTStatus.h"
#include "framework/communication/HartAccessSynchron.h"
#include "framework/frame/IFdtInterfaceAccess.h"
#include "peers/communication/ParentChannel.h"
#include "platform/Apartment.h"
#include "platform/Deadline.h"
#include "platform/MessageLoop.h"
#include "platform/Thread.h"
#include "tests/framework/Failure.h"
#include "tests/framework/SameXml.h"
#include "tests/framework/StandIns.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <random>

using namespace std::chrono_literals;

namespace {

constexpr std::u16string_view c_version = u"<FDT xmlns='x-schema:FDTConnectResponseSchema.xml'><ParentVersion>"
                                          u"<v:FDTVersion xmlns:v='x-schema:DTMInformationSchema.xml' major='1' "
                                          u"minor='2' release='1' build='0'/></ParentVersion></FDT>";

// Stands in for the DTM that owns the communication provider.
struct Dtm final : StatusStandIn, IFdtInterfaceAccess, IJobHandlerBase
{
    void ChangeState(DTMState state) override { machine.ChangeState(state); }
    void NotifyStateChange(DTMState, DTMState state, const Text& reason) override
    {
        {
            // Guards `states` and `lastReason`, so that notifications may arrive on more than one
            // thread.
            const std::scoped_lock lock(mutex);
            states += StateToText(state) + u" ";
            lastReason = reason;
        }
        // Runs after the lock is released. A callback may abort the connection, which leads to
        // another notification, and that one needs the same mutex.
        if (onStateNotified) onStateNotified(state);
    }
    DTMState GetState() const override { return machine.GetState(); }
    void VerifyCondition(DTMCondition condition) const override
    {
        if (!machine.IsConditionAllowed(condition)) throw CBaseException(u"Dtm", BaseErrorCode::RejectedByStateMachine);
    }
    Text GetTag() const override { return u"KX20 [0]"; }

    ComPtr<IFdtCommunication> GetCommunication() const override
    {
        // Runs before the parent is handed out, so a test can close the connection at the very
        // moment when the provider is about to send a request.
        if (onParentRequested) onParentRequested();
        return parent.Get();
    }
    ComPtr<IFdtContainer> GetContainer() const override { return {}; }
    ComPtr<IDtmEvents> GetDtmEvents() const override { return {}; }
    ComPtr<IDtmEvents2> GetDtmEvents2() const override { return {}; }
    ComPtr<IScanIdentificationEvents> GetScanIdentEvents() const override { return {}; }
    ComPtr<IDtmAuditTrailEvents> GetAuditTrailEvents() const override { return {}; }

    void CloseAllConnections(bool sendAbort) override
    {
        closeCount += sendAbort ? 1 : 100;
        // Closing fails each time. If the DTM still gets back to CommunicationSet, the provider
        // has finished its own work despite the exception.
        throw std::runtime_error("The provider has to go on.");
    }
    HRESULT ConnectRequest(IFdtCommunicationEvents*, BSTR, BSTR, BSTR, VARIANT_BOOL*, const std::uint32_t*) override
    {
        return E_NOTIMPL;
    }
    HRESULT DisconnectRequest(BSTR, BSTR, VARIANT_BOOL*, const std::uint32_t*) override { return E_NOTIMPL; }
    HRESULT TransactionRequest(BSTR, BSTR, VARIANT_BOOL*, const std::uint32_t*) override { return E_NOTIMPL; }
    HRESULT ScanRequest(BSTR, VARIANT_BOOL*, const std::uint32_t*) override { return E_NOTIMPL; }
    HRESULT ScanRequestWithDocument(BSTR, BSTR, VARIANT_BOOL*, const std::uint32_t*) override { return E_NOTIMPL; }
    HRESULT CancelAction(BSTR, VARIANT_BOOL*, const std::uint32_t*) override { return E_NOTIMPL; }
    HRESULT Abort(BSTR, const std::uint32_t*) override { return E_NOTIMPL; }

    CDTMStateMachine machine;
    CRegisteredInterface<IFdtCommunication> parent;
    std::function<void()> onParentRequested;
    std::function<void(DTMState)> onStateNotified; // Called when a real DTM would notify the frame.
    std::mutex mutex;
    // Each state is followed by a space, so a successful connect reads "GoingOnline Online ".
    Text states, lastReason;
    // Counts calls to CloseAllConnections(). A call without `sendAbort` is wrong, so it counts as 100 and makes the
    // test fail.
    std::atomic<int> closeCount = 0;
};

// The parent DTM runs on the test's thread. Calls that wait for the parent must therefore run on a worker.
struct HartAccess : testing::Test
{
    HartAccess()
    {
        // Puts the DTM into the state from which it can go online.
        dtm.machine.SetState(DTMState::CommunicationSet, true);
        dtm.parent = CRegisteredInterface<IFdtCommunication>(parent.Get());
        provider->Initialize(dtm, dtm);
        provider->SetConnectionObserver(dtm);
        access.SetCommProvider(*provider);
        // ConnectWithStoredData() uses these values later. They appear in the connect request as
        // the tag and the short address 0.
        access.SetConnectData(u"KX20 [0]", 0, u"");
    }
    ~HartAccess() override
    {
        // The body of the destructor runs before the members are destroyed, so the DTM and the
        // parent still exist during the shutdown. The provider can be null, because
        // StopsWaitingAtShutdown deletes it itself.
        if (provider) provider->Shutdown();
        provider.reset();
    }

    // Returns without waiting, so that a test can act while the worker is blocked. The worker
    // enters an apartment of its own before it makes any COM calls.
    Thread StartWorker(std::function<void()> work)
    {
        return Thread([work = std::move(work)] {
            ApartmentScope scope;
            work();
        });
    }
    void RunOnWorker(std::function<void()> work)
    {
        // Pumps messages instead of just joining the thread. The worker may be waiting for the
        // parent, which needs this thread's message loop, so a plain wait would block both
        // threads. The temporary Thread lives until the end of the statement, so its event remains
        // valid during the wait.
        WaitForObjectPumpingMessages(StartWorker(std::move(work)).GetEndedEvent());
    }

    // Returns the data as hexadecimal text and leaves the device's status bytes in `status`, where
    // the tests check them.
    Text Exchange(std::uint8_t command) { return access.DataExchange(command, status, u""); }

    // Returns "none" if the work throws nothing, otherwise the text of the error, which begins
    // with its code. RunOnWorker() waits for the end of the worker, so the captured string
    // outlives it.
    std::string WorkerFailure(const std::function<void()>& work)
    {
        std::string failure;
        RunOnWorker([&] { failure = Failure(work); });
        return failure;
    }
    std::string ConnectFailure()
    {
        return WorkerFailure([&] { access.ConnectWithStoredData(); });
    }

    // The order of the members matters. The apartment is entered before the parent is created and
    // left after the parent is released. The parent is constructed with `log`, and its callback
    // reads `deviceResponse`, so both come before it.
    const ApartmentScope apartment;
    Dtm dtm;
    std::shared_ptr<CallLog> log = std::make_shared<CallLog>();
    // The device's answer to any command: the response code 32, the device status 64 and three
    // bytes, which reach the caller as FE2603. The parent's callback reads this member on each
    // request, so a test can change the answer at any time. Without a value, the exchange fails.
    std::optional<Multiplexer::Response> deviceResponse = Multiplexer::Response{32, 64, {0xFE, 0x26, 0x03}};
    ComPtr<ParentChannel> parent = MakeObject<ParentChannel>(log, [this](auto&&...) { return deviceResponse; });
    std::unique_ptr<CCommunicationProvider> provider = std::make_unique<CCommunicationProvider>();
    CHartAccessSynchron access;
    HARTStatus status;
};

Text HartDocument(std::u16string_view content)
{
    return u"<FDT xmlns='x-schema:FDTHARTCommunicationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>" +
           Text(content) + u"</FDT>";
}

} // namespace

TEST_F(HartAccess, ConnectsExchangesAndDisconnects)
{
    // A parent may respond while the request call is still running or only after it has returned.
    // Both orders must give the same result.
    for (const auto when : {ParentChannel::ResponseTiming::BeforeReturn, ParentChannel::ResponseTiming::AfterReturn}) {
        parent->SetResponseTiming(when);
        Text answer;
        RunOnWorker([&] {
            access.ConnectWithStoredData();
            EXPECT_TRUE(access.IsConnected());
            answer = Exchange(0);
        });
        EXPECT_EQ(answer, u"FE2603");
        EXPECT_EQ(status.deviceStatus, 64);
        EXPECT_TRUE(status.isCommandResponse);
        EXPECT_EQ(status.responseCode, 32);
        EXPECT_EQ(provider->GetConnectionState(), ProviderState::Connected);
        // The parent reports no version unless a test sets one, so the default value remains.
        EXPECT_EQ(provider->GetParentVersion(), SchemaVersion());

        const PeerCall connect = log->WaitForCall(u"parent.ConnectRequest");
        EXPECT_EQ(connect.arguments[1], u"036D1498-387B-11D4-86E1-00E0987270B9");
        EXPECT_SAME_XML(connect.arguments[2], HartDocument(u"<ConnectRequest fdt:tag='KX20 [0]'>"
                                                           u"<ShortAddress shortAddress='0'/></ConnectRequest>"));
        // The request has to carry the reference of the open connection. It is compared before
        // Disconnect(), which clears the reference.
        EXPECT_SAME_XML(log->WaitForCall(u"parent.TransactionRequest").arguments[1],
                        HartDocument(u"<DataExchangeRequest commandNumber='0' communicationReference='" +
                                     provider->GetConnectionReference() + u"'/>"));
        RunOnWorker([&] { access.Disconnect(); });
        EXPECT_EQ(provider->GetConnectionReference(), u"");
        // Emptying the states here and the log below lets the second round start afresh, so that
        // it cannot match calls of the first one.
        EXPECT_EQ(std::exchange(dtm.states, {}), u"GoingOnline Online GoingOffline CommunicationSet ");
        log->TakeLines();
    }
}

TEST_F(HartAccess, UsesTheNewestCommonVersion)
{
    parent->SetFdtVersion(Text(c_version));
    // Connects with the system tag S1 and looks for it in the parent's log. TakeLines() also
    // empties the log, so the second use cannot find the request of the first.
    const auto sendsSystemTag = [&] {
        RunOnWorker([&] { access.Connect(u"T", 0, u"S1", {1, 2, 1, 0}); });
        RunOnWorker([&] { access.Disconnect(); });
        return CStringUtilities::Contains(log->TakeLines(), u"fdt:systemTag=\"S1\"");
    };
    // Without schemas, the DTM sends the older form of the connect request, which has no system tag.
    EXPECT_FALSE(sendsSystemTag());
    EXPECT_EQ(provider->GetParentVersion(), (SchemaVersion{1, 2, 1, 0}));
    // The last check makes sense only with loaded schemas, so the test ends here if they cannot be
    // loaded.
    ASSERT_TRUE(GetXMLLoader().LoadSchemaCache(FDT_1_2_1_SCHEMAS));
    EXPECT_TRUE(sendsSystemTag());
}

TEST_F(HartAccess, HandlesInvalidConnectResponses)
{
    parent->SetFdtVersion(u"no XML");
    // An unreadable version does not prevent the connection. The provider just keeps the default
    // version.
    EXPECT_EQ(ConnectFailure(), "none");
    EXPECT_EQ(provider->GetParentVersion(), SchemaVersion());
    EXPECT_EQ(ConnectFailure(), "2402 "); // Fails, because the connection is already open.
    RunOnWorker([&] { access.Disconnect(); });

    // Removes the invalid version, so that the cases below differ only in their connect response.
    parent->SetFdtVersion(std::nullopt);
    const Text error = u"<FDT xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
                       u"<fdt:CommunicationError communicationError='busy' tag='P'/></FDT>";
    // If the parent answers with a communication error, the exception must carry the whole error
    // document after the code 563.
    const std::pair<Text, std::string> cases[] = {
        {HartDocument(u"<ConnectResponse communicationReference='00000000-0000-0000-0000-000000000000'/>"), "578 "},
        {HartDocument(u"<ConnectResponse/>"), "578 "},
        {error, "563 " + ToUtf8(error)},
    };
    for (const auto& [response, failure] : cases) {
        parent->SetConnectResponse(response);
        EXPECT_EQ(ConnectFailure(), failure);
        // A failed attempt has to restore both states. Otherwise, the next case would fail for
        // another reason than its response.
        EXPECT_EQ(dtm.GetState(), DTMState::CommunicationSet);
        EXPECT_EQ(provider->GetConnectionState(), ProviderState::Idle);
    }
    parent->SetConnectResponse(u"no XML");
    EXPECT_TRUE(ConnectFailure().starts_with("526 "));
    EXPECT_EQ(dtm.GetState(), DTMState::CommunicationSet);
}

TEST_F(HartAccess, ReportsRejectedAndFailedRequests)
{
    // No connection has been opened yet, so the exchange is rejected.
    EXPECT_EQ(WorkerFailure([&] { Exchange(0); }), "546 ");
    EXPECT_EQ(ConnectFailure(), "none");
    // If the parent refuses to disconnect, the connection must stay open. The exchange below
    // depends on it.
    parent->SetResult(u"DisconnectRequest", false);
    EXPECT_EQ(WorkerFailure([&] { access.Disconnect(); }), "567 ");
    EXPECT_TRUE(access.IsConnected());

    deviceResponse = std::nullopt;
    // The failed exchange must not overwrite the status, so the device status has to remain 1.
    status = {1, false, 2};
    EXPECT_TRUE(WorkerFailure([&] { Exchange(0); }).starts_with("563 <FDT"));
    EXPECT_EQ(status.deviceStatus, 1);

    RunOnWorker([&] { access.Abort(); });
    EXPECT_EQ(dtm.GetState(), DTMState::CommunicationSet);
    parent->SetResult(u"ConnectRequest", false);
    EXPECT_EQ(ConnectFailure(), "567 ");
    // A refused request gives the code 567, as it did for DisconnectRequest. A failed call gives
    // 549 together with its HRESULT.
    parent->SetError(u"ConnectRequest");
    EXPECT_EQ(ConnectFailure(), "549 -2147467259");
    EXPECT_EQ(dtm.GetState(), DTMState::CommunicationSet);
    EXPECT_EQ(provider->GetConnectionState(), ProviderState::Idle);
}

TEST_F(HartAccess, DiscardsARequestAfterItsTimeout)
{
    parent->SetResponseTiming(ParentChannel::ResponseTiming::OnDemand);
    RunOnWorker([&] {
        // Calls the provider directly, because the test has to choose the invocation ID and a
        // short timeout. The parent holds back its response until RespondToOldestRequest(), so the
        // 10 ms always elapse.
        provider->ConnectRequest(u"i1", c_hartProtocolId, HartDocument(u"<ConnectRequest/>"));
        CCommunicationRequest answer;
        EXPECT_EQ(provider->WaitForResponse(u"i1", answer, 10ms), CResponseQueue::Result::TimedOut);
    });
    EXPECT_EQ(dtm.GetState(), DTMState::CommunicationSet);
    // The parent's response now comes too late. Accepting it would open a connection that no
    // caller knows of, so the reference has to stay empty.
    EXPECT_TRUE(parent->RespondToOldestRequest());
    EXPECT_EQ(provider->GetConnectionReference(), u"");
}

TEST_F(HartAccess, ClosesTheConnectionWhenTheParentAborts)
{
    EXPECT_EQ(ConnectFailure(), "none");
    parent->SetResponseTiming(ParentChannel::ResponseTiming::Never);
    log->TakeLines();
    std::string failure;
    Thread worker = StartWorker([&] { failure = Failure([&] { Exchange(0); }); });
    // Makes sure that the request has reached the parent, so that the abort hits an exchange that
    // is waiting for its response.
    log->WaitForCall(u"parent.TransactionRequest");

    // References are compared with regard to case. The same reference in lower case does not
    // match, so the connection stays open.
    parent->AbortConnection(ToLower(provider->GetConnectionReference()));
    EXPECT_TRUE(access.IsConnected());
    EXPECT_EQ(dtm.closeCount, 0);

    parent->AbortConnection();
    WaitForObjectPumpingMessages(worker.GetEndedEvent());
    EXPECT_EQ(failure, "568 3");
    // The value 1 means exactly one call, made with `sendAbort`. That call threw an exception, but
    // the checks below show that the provider completed the abort.
    EXPECT_EQ(dtm.closeCount, 1);
    EXPECT_EQ(dtm.GetState(), DTMState::CommunicationSet);
    EXPECT_SAME_XML(dtm.lastReason, u"<FDT xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
                                    u"<fdt:CommunicationError communicationError='abort' tag='KX20 [0]'/></FDT>");
    EXPECT_EQ(provider->GetConnectionState(), ProviderState::Aborted);
    EXPECT_EQ(provider->GetConnectionReference(), u"");
}

// The parent closes the connection just before the DTM sends a request. The DTM must drop the request, because no
// response would arrive.
TEST_F(HartAccess, SendsNoRequestAfterTheConnectionIsClosed)
{
    EXPECT_EQ(ConnectFailure(), "none");
    parent->SetResponseTiming(ParentChannel::ResponseTiming::Never);
    // The provider asks for the parent after the exchange has begun but before the request is
    // sent, so the abort falls exactly in between.
    dtm.onParentRequested = [&] { parent->AbortConnection(); };
    EXPECT_EQ(WorkerFailure([&] { Exchange(0); }), "546 ");
    EXPECT_EQ(provider->GetConnectionState(), ProviderState::Aborted);
}

TEST_F(HartAccess, RejectsCallsBeforeItsInitialization)
{
    CCommunicationProvider uninitialized;
    EXPECT_EQ(Failure([&] { uninitialized.SequenceBegin(); }), "531 ");
    EXPECT_EQ(Failure([&] { uninitialized.GetSupportedProtocols(); }), "528 ");
    // Not every call needs the initialization: this one must pass without an exception, and
    // IsOnline() simply answers false.
    uninitialized.BeginOptimization();
    EXPECT_FALSE(uninitialized.IsOnline());
}

// The DTM must be able to shut down while it waits for a parent that never responds.
TEST_F(HartAccess, StopsWaitingAtShutdown)
{
    // Covers both kinds of waiting: for the response to an exchange and for the response to the
    // connect request itself.
    for (const bool isConnected : {true, false}) {
        // Each round needs a new provider, because one that has been shut down rejects further
        // connects with 528. The assignment deletes the old provider, so `access` must be given
        // the new one before its next use.
        provider = std::make_unique<CCommunicationProvider>();
        provider->Initialize(dtm, dtm);
        access.SetCommProvider(*provider);
        parent->SetResponseTiming(ParentChannel::ResponseTiming::BeforeReturn);
        if (isConnected) {
            EXPECT_EQ(ConnectFailure(), "none");
        }
        parent->SetResponseTiming(ParentChannel::ResponseTiming::Never);
        // Removes the calls logged so far, so that WaitForCall() below can find only the request
        // of this round's worker.
        log->TakeLines();

        std::string failure;
        Thread worker = StartWorker([&] {
            failure = Failure([&] {
                if (isConnected)
                    Exchange(0);
                else
                    access.ConnectWithStoredData();
            });
        });
        log->WaitForCall(isConnected ? u"parent.TransactionRequest" : u"parent.ConnectRequest");
        RunOnWorker([&] { provider->Shutdown(); });
        WaitForObjectPumpingMessages(worker.GetEndedEvent());
        // The error depends on how far the worker has got when the shutdown reaches it, so several
        // outcomes are valid. What matters is that the worker ends at all.
        EXPECT_TRUE(failure == "568 1" || failure == "568 3" || failure == "528 ") << failure;
        EXPECT_EQ(dtm.GetState(), DTMState::CommunicationSet);
        EXPECT_EQ(ConnectFailure(), "528 ");
    }
    provider.reset();
    // A late call from the parent must have no effect after the communication provider has been deleted.
    parent->AbortConnection();
}

// The parent aborts the connection while the DTM is going online. If the DTM stayed in GoingOnline, it could not
// connect again.
TEST_F(HartAccess, CanConnectAgainAfterAnAbortWhileConnecting)
{
    EXPECT_EQ(ConnectFailure(), "none");
    RunOnWorker([&] { access.Disconnect(); });
    // Forgets the first connection, so that the final comparison covers just the two attempts
    // below.
    dtm.states.clear();
    std::atomic<bool> isAborted = false;
    dtm.onStateNotified = [&](DTMState state) {
        // exchange() returns the previous value, so only the first GoingOnline triggers an abort
        // and the second attempt can succeed.
        if (state == DTMState::GoingOnline && !isAborted.exchange(true)) parent->AbortConnection(u"");
    };
    EXPECT_EQ(ConnectFailure(), DescribeFailure(BaseErrorCode::InvalidCommunicationReference));
    EXPECT_EQ(dtm.GetState(), DTMState::CommunicationSet);
    EXPECT_EQ(ConnectFailure(), "none");
    EXPECT_TRUE(access.IsConnected());
    // The first attempt falls back from GoingOnline to CommunicationSet, and the second one gets
    // through to Online.
    EXPECT_EQ(dtm.states, u"GoingOnline CommunicationSet GoingOnline Online ");
}

TEST_F(HartAccess, SurvivesAbortsAtRandomTimes)
{
    // The fixed seed gives the same sequence of delays in each run, although the threads' timing
    // still varies.
    std::minstd_rand random(1);
    dtm.onStateNotified = [](DTMState) { std::this_thread::sleep_for(100us); }; // Simulates a slow frame.
    int interruptedRounds = 0, round = 0;
    const auto end = std::chrono::steady_clock::now() + 30s; // Limits the test's run time on a slow machine.
    for (; round < 1000 && std::chrono::steady_clock::now() < end; ++round) {
        std::string failure;
        Thread worker = StartWorker([&] {
            failure = Failure([&] {
                access.ConnectWithStoredData();
                Exchange(0);
                access.Disconnect();
            });
        });
        // The abort comes 0 to 1999 microseconds after the worker's start, so it can hit the
        // connect, the exchange or the disconnect, or come after all of them.
        const auto moment = std::chrono::steady_clock::now() + std::chrono::microseconds(random() % 2000);
        // The worker's calls to the parent need this thread, so it keeps dispatching messages. If
        // it just slept, the worker could not get any further before the abort.
        while (std::chrono::steady_clock::now() < moment)
            MessageLoop::DispatchPendingMessages();
        parent->AbortConnection(round % 2 == 0 ? std::nullopt : std::optional<Text>(u""));
        WaitForObjectPumpingMessages(worker.GetEndedEvent());
        if (failure != "none") ++interruptedRounds;

        // Wherever the abort hit, the DTM must end up disconnected. The round and its error are
        // printed, because the timing is hard to repeat.
        ASSERT_EQ(provider->GetConnectionReference(), u"") << round << " " << failure;
        ASSERT_EQ(dtm.GetState(), DTMState::CommunicationSet) << round << " " << failure;
        DTMState state{};
        // A normal connection must still be possible after the abort. The state is read on the
        // worker between the two calls, because the connection is closed again when the worker
        // ends.
        failure = WorkerFailure([&] {
            access.ConnectWithStoredData();
            state = dtm.GetState();
            access.Disconnect();
        });
        ASSERT_EQ(failure, "none") << round;
        ASSERT_EQ(state, DTMState::Online) << round;
    }
    // At least one abort must have interrupted the communication, unless the time limit ended the test early.
    EXPECT_TRUE(interruptedRounds > 0 || round < 1000);
}

// A closed connection must not leave its thread running, even if the parent still holds the connection's callback.
TEST_F(HartAccess, EndsTheThreadsOfClosedConnections)
{
    // Linux lists each thread of a process as an entry in /proc/self/task, so the number of
    // entries is the number of threads.
    const auto countThreads = [] { return std::distance(std::filesystem::directory_iterator("/proc/self/task"), {}); };
    // Runs an empty worker before counting, so that anything the first worker leaves behind is
    // already part of `before`.
    RunOnWorker([] {});
    const auto before = countThreads();
    for (int i = 0; i < 10; ++i) {
        CCommunicationProvider other;
        other.Initialize(dtm, dtm);
        access.SetCommProvider(other);
        EXPECT_EQ(ConnectFailure(), "none");
        other.Shutdown();
    }
    // A thread may need a moment to end after Shutdown(), so the count gets up to 10 seconds to
    // fall back.
    const Deadline deadline(10s);
    while (countThreads() > before && deadline.RemainingTime() > 0ms)
        std::this_thread::yield();
    EXPECT_EQ(countThreads(), before);
    // A late call from the parent must have no effect after the communication provider has been deleted.
    parent->AbortConnection();
}
