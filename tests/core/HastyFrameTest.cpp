// Tests that the frame application can shut down the DTM at any time, for example while the DTM shows a message.
#include "tests/core/InstalledDtm.h"

#include "fdt/DtmNotification.h"
#include "fdt/ITavrelAccess.h"
#include "fdt/UserInterfaces.h"
#include "platform/Thread.h"

#include <atomic>

using namespace std::chrono_literals;

namespace {

// A frame application that shuts down its DTM while the DTM is calling the frame, the parent, a window or a child DTM.
class HastyFrame
{
public:
    // Run() counts the calls that the DTM makes, and shuts down the DTM during call number `shutdownCall`. The first
    // call is number 1. Pass 0 to shut down the DTM at the end of Run().
    explicit HastyFrame(int shutdownCall) : m_shutdownCall(shutdownCall)
    {
        for (const std::uint8_t loop : {std::uint8_t{4}, std::uint8_t{5}})
            m_plant.AddInstrument(
                {.loop = loop, .identity = {.manufacturer = 0xDE, .type = 0x11, .id = {1, 2, loop}}, .tag = "TAG"});
        m_frame->AddDtm(
            {.systemTag = u"T1", .dtm = ClassRegistry::Create(u"Tavrel.DTMCore"), .communication = m_parent});
        m_frame->AdvanceDtm(u"T1", DtmStage::Configured);
        const ComPtr<WindowlessControl> list = m_frame->OpenControl(u"T1", c_instrumentListControlProgId, u"list");
        const auto handleCall = [this](const PeerCall& call) { HandleCall(call.ToLogLine()); };
        for (Peer* peer :
             {static_cast<Peer*>(m_frame.Get()), static_cast<Peer*>(m_parent.Get()), static_cast<Peer*>(list.Get()),
              static_cast<Peer*>(m_first.Get()), static_cast<Peer*>(m_second.Get())})
            peer->SetCallListener(handleCall);
        m_parent->SetResponseTiming(ParentChannel::ResponseTiming::AfterReturn);
    }
    ~HastyFrame() { m_parent->ReleaseDtmReferences(); }

    // Refreshes the instrument list, and lets two child DTMs send commands. Returns how many calls the DTM made before
    // the shutdown.
    int Run()
    {
        RunStep([&] { m_frame->AdvanceDtm(u"T1", DtmStage::CommunicationSet); }, {u"parent.TransactionRequest"});
        RunStep([&] { Refresh(); }, {NotificationLinePrefix(u"list", DtmNotification::NewInstrumentList)});
        RunStep([&] { m_first->Connect(u"c"), m_second->Connect(u"c"); }, {u"first.OnConnect", u"second.OnConnect"});
        RunStep(
            [&] {
                m_first->SendCommand(u"t", HartCommand::ReadMeasurements);
                m_second->SendCommand(u"t", HartCommand::ReadMeasurements);
            },
            {u"first.OnTrans", u"second.OnTrans"});
        RunStep([&] { m_first->Disconnect(u"d"); }, {u"first.OnDisconnect"});
        if (!m_isShuttingDown) ShutDown();
        return m_callCount;
    }

private:
    void HandleCall(const Text& call)
    {
        if (m_isShuttingDown) return;
        m_receivedCalls += u"\n" + call;
        m_hasReceivedCall.Set();
        if (++m_callCount == m_shutdownCall) ShutDown();
    }

    void ShutDown()
    {
        m_isShuttingDown = true;
        try {
            m_frame->ShutDownDtm(u"T1");
        } catch (const std::runtime_error& error) {
            // The DTM may reject a shutdown while it is making a call. That is fine. But if the error starts with
            // "The call", the DTM has accepted the shutdown and then never reported that it was ready.
            EXPECT_FALSE(std::string_view(error.what()).starts_with("The call"))
                << "call " << m_callCount << ": " << ToUtf8(m_receivedCalls.substr(m_receivedCalls.rfind(u'\n')))
                << "\n"
                << error.what();
            m_frame->DiscardDtm(u"T1");
        }
        m_hasReceivedCall.Set();
    }

    // Runs `step`, then waits until the DTM has made all `calls` or the frame shuts it down.
    void RunStep(const std::function<void()>& step, std::initializer_list<std::u16string_view> calls)
    {
        if (m_isShuttingDown) return;
        try {
            step();
        } catch (const std::runtime_error& error) {
            EXPECT_TRUE(m_isShuttingDown) << error.what();
        }
        for (const std::u16string_view call : calls)
            while (!m_isShuttingDown && m_receivedCalls.find(u"\n" + Text(call)) == Text::npos)
                if (!WaitForObjectPumpingMessages(m_hasReceivedCall, 60s)) return Fail(call);
    }
    void Fail(std::u16string_view call)
    {
        ADD_FAILURE() << "The call " << ToUtf8(call) << " has not arrived. Received calls:" << ToUtf8(m_receivedCalls);
        ShutDown();
    }

    void Refresh()
    {
        VARIANT_BOOL isAccepted = VARIANT_FALSE;
        m_frame->GetEntry(u"T1").dtm.As<ITavrelAccess>()->RefreshInstrumentList(&isAccepted);
        ComPtr<IChannelDictionary> channels;
        m_frame->GetEntry(u"T1").dtm.As<IDtmChannel>()->GetChannels(channels.Out());
        for (const auto& [child, id] : {std::pair{m_first, u"Channel_005"}, std::pair{m_second, u"Channel_006"}}) {
            ComPtr<IFdtChannel> channel;
            ThrowIfFailed(channels->GetItem(&Variant(id).Get(), channel.Out()));
            child->SetChannel(channel.As<IFdtCommunication>());
        }
    }

    const FrameScope m_frame{FrameVersion::Fdt121};
    Multiplexer m_plant;
    const ComPtr<ParentChannel> m_parent =
        MakeObject<ParentChannel>(m_frame->Log(), [this](auto&&... request) { return m_plant.Exchange(request...); });
    const ComPtr<ChildDtm> m_first = MakeObject<ChildDtm>(m_frame->Log(), u"first");
    const ComPtr<ChildDtm> m_second = MakeObject<ChildDtm>(m_frame->Log(), u"second");

    const int m_shutdownCall;
    int m_callCount = 0;
    bool m_isShuttingDown = false;
    Text m_receivedCalls; // One call per line.
    Event m_hasReceivedCall{Event::Reset::Automatic};
};

} // namespace

// The first run counts the DTM's calls. Each later run shuts down the DTM during a different call.
TEST_F(InstalledDtm, CanBeReleasedDuringAnyCallToItsPeers)
{
    frame->DiscardDtm(u"T1");
    const int calls = HastyFrame(0).Run();
    EXPECT_GT(calls, 30);
    std::atomic<int> next = 1;
    std::vector<Thread> threads; // Each run spends most of its time waiting, so start many in parallel.
    for (int i = 0; i < 40; ++i)
        threads.emplace_back([&] {
            for (int call = next++; call <= calls; call = next++)
                HastyFrame(call).Run();
        });
    for (const Thread& thread : threads)
        WaitForObjectPumpingMessages(thread.GetEndedEvent());
    EXPECT_TRUE(WaitUntilUnloadable());
}
