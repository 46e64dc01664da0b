// A frame may shut down at any moment, for example if the user closes its window while a message, a question or a
// progress bar of one of its DTMs is open.
#include "tests/core/InstalledDtm.h"

#include "fdt/DtmNotification.h"
#include "fdt/ITavrelAccess.h"
#include "fdt/UserInterfaces.h"
#include "platform/Thread.h"

#include <atomic>

using namespace std::chrono_literals;

namespace {

// A frame with a multiplexer and two instruments. It counts the calls that its peers receive, starting at 1. Inside the
// call with the number `fatalCall` it releases the DTM, and waits there for each step.
class HastyFrame
{
public:
    explicit HastyFrame(int fatalCall) : m_fatalCall(fatalCall)
    {
        for (const std::uint8_t loop : {std::uint8_t{4}, std::uint8_t{5}})
            m_plant.AddInstrument(
                {.loop = loop, .identity = {.manufacturer = 0xDE, .type = 0x11, .id = {1, 2, loop}}, .tag = "TAG"});
        m_frame->AddDtm(
            {.systemTag = u"T1", .dtm = ClassRegistry::Create(u"Tavrel.DTMCore"), .communication = m_parent});
        m_frame->AdvanceDtm(u"T1", DtmStage::Configured);
        const ComPtr<WindowlessControl> list = m_frame->OpenControl(u"T1", c_instrumentListControlProgId, u"list");
        const auto hear = [this](const PeerCall& call) { Hear(call.ToLogLine()); };
        for (Peer* peer :
             {static_cast<Peer*>(m_frame.Get()), static_cast<Peer*>(m_parent.Get()), static_cast<Peer*>(list.Get()),
              static_cast<Peer*>(m_first.Get()), static_cast<Peer*>(m_second.Get())})
            peer->SetListener(hear);
        m_parent->SetResponseTime(ParentChannel::ResponseTime::AfterTheCall);
    }
    ~HastyFrame() { m_parent->ReleaseCallbacks(); }

    // Returns the number of calls that arrived before the frame started to shut down.
    int Work()
    {
        Do([&] { m_frame->AdvanceDtm(u"T1", DtmStage::CommunicationSet); }, {u"parent.TransactionRequest"});
        Do([&] { Refresh(); }, {NotificationLine(u"list", DtmNotification::NewInstrumentList)});
        Do([&] { m_first->Connect(u"c"), m_second->Connect(u"c"); }, {u"first.OnConnect", u"second.OnConnect"});
        Do(
            [&] {
                m_first->SendCommand(u"t", HartCommand::ReadMeasurements);
                m_second->SendCommand(u"t", HartCommand::ReadMeasurements);
            },
            {u"first.OnTrans", u"second.OnTrans"});
        Do([&] { m_first->Disconnect(u"d"); }, {u"first.OnDisconnect"});
        if (!m_isEnding) End();
        return m_calls;
    }

private:
    void Hear(const Text& call)
    {
        if (m_isEnding) return;
        m_heard += u"\n" + call;
        m_hasHeard.Set();
        if (++m_calls == m_fatalCall) End();
    }

    void End()
    {
        m_isEnding = true;
        try {
            m_frame->ShutDownDtm(u"T1");
        } catch (const std::runtime_error& error) {
            // A DTM may reject a step inside its own call, and is then released without the remaining steps. But every
            // notification that the frame waits for must arrive.
            EXPECT_FALSE(std::string_view(error.what()).starts_with("No call"))
                << "call " << m_calls << ": " << ToUtf8(m_heard.substr(m_heard.rfind(u'\n'))) << "\n"
                << error.what();
            m_frame->DiscardDtm(u"T1");
        }
        m_hasHeard.Set();
    }

    // Runs one step. Waits until all these calls have arrived, or until the frame shuts down.
    void Do(const std::function<void()>& step, std::initializer_list<std::u16string_view> calls)
    {
        if (m_isEnding) return;
        try {
            step();
        } catch (const std::runtime_error& error) {
            EXPECT_TRUE(m_isEnding) << error.what();
        }
        for (const std::u16string_view call : calls)
            while (!m_isEnding && m_heard.find(u"\n" + Text(call)) == Text::npos)
                if (!WaitForObjectPumpingMessages(m_hasHeard, 60s)) return Fail(call);
    }
    void Fail(std::u16string_view call)
    {
        ADD_FAILURE() << "No call " << ToUtf8(call) << " came, but these:" << ToUtf8(m_heard);
        End();
    }

    void Refresh()
    {
        VARIANT_BOOL isTaken = VARIANT_FALSE;
        m_frame->GetEntry(u"T1").dtm.As<ITavrelAccess>()->RefreshInstrumentList(&isTaken);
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

    const int m_fatalCall;
    int m_calls = 0;
    bool m_isEnding = false;
    Text m_heard; // One call per line.
    Event m_hasHeard{Event::Reset::Automatic};
};

} // namespace

// The frames run in parallel, because they spend most of their time waiting.
TEST_F(InstalledDtm, CanBeReleasedInsideAnyCallToItsPeers)
{
    frame->DiscardDtm(u"T1");
    const int calls = HastyFrame(0).Work();
    EXPECT_GT(calls, 30);
    std::atomic<int> next = 1;
    std::vector<Thread> threads;
    for (int i = 0; i < 40; ++i)
        threads.emplace_back([&] {
            for (int call = next++; call <= calls; call = next++)
                HastyFrame(call).Work();
        });
    for (const Thread& thread : threads)
        WaitForObjectPumpingMessages(thread.GetEndedEvent());
    EXPECT_TRUE(CanUnload());
}
