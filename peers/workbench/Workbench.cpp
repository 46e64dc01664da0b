/*
 * Drives a multiplexer's DTM from start to finish: creates it, connects it, lets it scan for
 * instruments, and then reads and prints those instruments in rounds until an interrupt. Results
 * arrive through callbacks while this thread waits and pumps messages, so the waits are part of
 * the data path. The scan fills m_instruments, and the later steps all work on that list. Failures
 * travel as exceptions out of Run().
 */
#include "peers/workbench/Workbench.h"

#include "fdt/IChannelDictionary.h"
#include "fdt/IDtmChannel.h"
#include "fdt/IFdtChannelSubTopology.h"
#include "fdt/ITavrelAccess.h"
#include "platform/ClassRegistry.h"
#include "platform/Clock.h"
#include "platform/Library.h"

#include <array>
#include <iostream>

#include <unistd.h>

using namespace std::chrono_literals;

static constexpr std::u16string_view c_multiplexer = u"Multiplexer";

// The order matters: Scan() needs a connected multiplexer, and AddInstruments() needs the list
// that Scan() has filled. An interrupt during the scan does not throw. The remaining steps then
// work on the instruments received so far, possibly none, the loop is skipped, and Close() still
// runs.
void Workbench::Run()
{
    Create();
    Connect();
    Scan();
    AddInstruments();
    // A wait of 0 ms only polls the event, so an interrupt is noticed between rounds and not in
    // the middle of one.
    for (int round = 1; !m_interrupted.Wait(0ms); ++round) {
        AskAll(&Instrument::Read);
        Print(round);
        // The pause between rounds. It waits on the interrupt event instead of sleeping, so an
        // interrupt ends it early and messages are still handled.
        WaitForObjectPumpingMessages(m_interrupted, 1000ms);
        m_frame->TakeCalls(); // The log would grow for ever.
    }
    Close();
}

void Workbench::Create()
{
    // Registration comes first because the DTM is then created by its class name.
    if (Failed(RegisterLibrary(u"Tavrel.so", LIBRARY_FOLDER))) throw std::runtime_error("Tavrel cannot be registered");
    m_frame->Add({.systemTag = Text(c_multiplexer),
                  .dtm = ClassRegistry::Create(u"Tavrel.DTMCore"),
                  .communication = m_plant.GetCommunication()});
}

void Workbench::Connect()
{
    std::cout << "Connecting to the multiplexer" << std::endl;
    m_frame->TakeUp(c_multiplexer, DtmStage::CommunicationSet);
}

// The list of instruments is a control of the DTM. It hears how the scan goes on, and gets the list at its end.
void Workbench::Scan()
{
    constexpr std::u16string_view c_progress = u"600", c_list = u"601";
    Event hasList(Event::Reset::Manual);
    const ComPtr<FrameControl> control =
        m_frame->OpenControl(c_multiplexer, u"ZorvikKX20Mux.InstruListUI", u"instrument list");
    // Argument 0 tells the kind of message and argument 1 carries its content: a percentage for
    // c_progress, the XML list for c_list. Other kinds are ignored.
    control->Listen([&](const PeerCall& call) {
        if (call.arguments.at(0) == c_progress)
            std::cout << "Looking for instruments: " << ToUtf8(call.arguments.at(1)) << " %" << std::endl;
        if (call.arguments.at(0) != c_list) return;
        TakeList(call.arguments.at(1));
        // Set only after TakeList() has returned, so the wait below cannot end with a half-filled
        // list.
        hasList.Set();
    });

    // Starts as false, so a call that leaves it unwritten counts as a refusal.
    VARIANT_BOOL isTaken = VARIANT_FALSE;
    m_frame->Dtm(c_multiplexer).dtm.As<ITavrelAccess>()->RefreshInstrumentList(&isTaken);
    if (isTaken != VARIANT_TRUE) throw std::runtime_error("The DTM refuses to look for instruments");
    // The result is the position of the signalled event in the array: 0 means that the list has
    // arrived, anything else that the scan was cut short.
    const bool isDone = WaitForObjectsPumpingMessages(std::array{&hasList, &m_interrupted}) == 0u;
    // The handler refers to the local `hasList`, so it is detached once the wait is over.
    control->Listen(nullptr);
    m_frame->CloseControl(u"instrument list");
    // An empty list is an error only if the scan has finished. After an interrupt it is expected.
    if (isDone && m_instruments.empty())
        throw std::runtime_error("No instruments were found:\n" + ToUtf8(m_frame->TakeCalls()));
}

// Runs inside the listener that Scan() installs. It appends one Instrument for each matching
// element, at any depth of the document, in document order.
void Workbench::TakeList(std::u16string_view document)
{
    for (const XmlNode& entry : LoadXml(document).document.Select(u"//Instrument"))
        m_instruments.push_back(std::make_unique<Instrument>(entry, m_frame->Log()));
}

void Workbench::AddInstruments()
{
    ComPtr<IChannelDictionary> channels;
    Check(m_frame->Dtm(c_multiplexer).dtm.As<IDtmChannel>()->GetChannels(channels.Out()));
    for (const auto& instrument : m_instruments) {
        // The channel ID serves three purposes: it is the instrument's system tag, the key in the
        // channel dictionary, and the end of the channel path. An ID of "A1" gives the path
        // "Multiplexer/A1".
        const Text& id = instrument->ChannelId();
        m_frame->Add(
            {.systemTag = id, .dtm = instrument->Dtm()->Identity(), .channelPath = Text(c_multiplexer) + u"/" + id});
        ComPtr<IFdtChannel> channel;
        Check(channels->GetItem(&Variant(id).Get(), channel.Out()));
        const auto topology = channel.As<IFdtChannelSubTopology>();
        // The channel is asked first and told about the child only after it has agreed. A refusal
        // ends the whole run with an exception.
        VARIANT_BOOL isAllowed = VARIANT_FALSE;
        topology->ValidateAddChild(Bstr(id).Get(), &isAllowed);
        if (isAllowed != VARIANT_TRUE) throw std::runtime_error(ToUtf8(id) + " takes no device");
        topology->OnAddChild(Bstr(id).Get());
        // The instrument's DTM gets the communication interface of the same channel object that
        // has just accepted it as a child.
        instrument->Dtm()->Join(channel.As<IFdtCommunication>());
    }
}

// Each answers, or fails, within the time that the line needs for all of them.
void Workbench::AskAll(void (Instrument::*question)(std::function<void()> done))
{
    // The count and the event are prepared before the first question, because an instrument may
    // call `done` before its function returns. With three instruments the count goes from 3 to 0,
    // and the third answer sets the event.
    m_unanswered = m_instruments.size();
    m_allAnswered.Clear();
    for (const auto& instrument : m_instruments)
        (*instrument.*question)([this] {
            if (--m_unanswered == 0) m_allAnswered.Set();
        });
    // Without instruments no callback would ever set the event, so the wait is skipped.
    if (!m_instruments.empty() && !WaitForObjectPumpingMessages(m_allAnswered, 60s))
        throw std::runtime_error("The DTM has left requests unanswered");
}

// On a terminal the table stays in place.
void Workbench::Print(int round) const
{
    const bool isTerminal = isatty(STDOUT_FILENO);
    const char* const end = isTerminal ? "\x1b[K\n" : "\n"; // Clears what is left of a longer line.
    // Moves the cursor up over the previous table: one line per instrument plus the round line and
    // the heading. With 4 instruments that is 6 lines. Round 1 has nothing to overwrite.
    if (isTerminal && round > 1) std::cout << "\x1b[" << m_instruments.size() + 2 << "A";
    std::cout << "Round " << round << end << Instrument::Heading() << end;
    for (const auto& instrument : m_instruments)
        std::cout << instrument->Row() << end;
    std::cout << std::flush;
}

// Disconnects the instruments before the multiplexer through which they communicate. AskAll() does
// not look at m_interrupted, so the interrupt that ended the loop does not shorten this wait.
void Workbench::Close()
{
    std::cout << "Disconnecting" << std::endl;
    AskAll(&Instrument::Disconnect);
    m_frame->TakeDown(c_multiplexer);
}
