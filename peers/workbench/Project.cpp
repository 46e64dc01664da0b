/*
 * Sets up the simulated plant and a frame application with the DTMs for the line, the multiplexer
 * and the instruments, and runs the operations that the window and the table share. The
 * constructor registers the class libraries and adds the first two DTMs. Connect must come before
 * FindInstruments, which fills m_instruments asynchronously and connects each instrument's DTM to
 * its channel. Only then does CallInstruments have instruments to read or disconnect. Disconnect
 * comes last and keeps the instruments that were found.
 */
#include "peers/workbench/Project.h"

#include "fdt/DtmNotification.h"
#include "fdt/IChannelDictionary.h"
#include "fdt/IDtmChannel.h"
#include "fdt/IFdtChannelSubTopology.h"
#include "fdt/IMethodInteraction.h"
#include "fdt/ITavrelAccess.h"
#include "fdt/UserInterfaces.h"
#include "peers/communication/LineDtm.h"
#include "platform/ClassRegistry.h"
#include "platform/Library.h"
#include "platform/Numbers.h"
#include "platform/Settings.h"

#include <filesystem>

Project::Project()
{
    for (const auto& file : std::filesystem::directory_iterator(LIBRARY_FOLDER)) {
        const std::string name = file.path().filename().string();
        // Files named lib*.so contain no classes to register.
        if (!name.ends_with(".so") || name.starts_with("lib")) continue;
        // Register the libraries before AddDtms, which creates the multiplexer's DTM by its class
        // name.
        if (Failed(RegisterLibrary(FromUtf8(name), LIBRARY_FOLDER)))
            throw std::runtime_error(name +
                                     " could not be registered. Check that the file \"classes\" can be written in " +
                                     Settings::HomeFolder().string() + ".");
    }
    AddDtms();
}

void Project::AddDtms()
{
    const ComPtr<LineDtm> line = MakeObject<LineDtm>();
    // The listener holds its own reference to the line's DTM, so the DTM lives at least as long as
    // the listener.
    m_plant.GetParentChannel()->SetUsageListener([line](bool isUsed) { line->SetLineInUse(isUsed); });
    m_frame->AddDtm({.systemTag = Text(c_lineSystemTag), .dtm = line->Identity(), .deviceType = u"HART line"});
    m_frame->AddDtm({.systemTag = Text(c_multiplexerSystemTag),
                     .dtm = ClassRegistry::Create(u"Tavrel.DTMCore"),
                     .channelPath = LineDtm::ChannelPath(c_lineSystemTag),
                     .vendor = u"Zorvik",
                     .communication = m_plant.GetParentChannel()});
    // Both DTMs stop at Configured here. Connect takes the multiplexer's DTM further, once the
    // simulated multiplexer has its address.
    for (const std::u16string_view each : {c_lineSystemTag, c_multiplexerSystemTag}) {
        m_frame->AdvanceDtm(each, DtmStage::Configured);
        VARIANT_BOOL isAccepted = VARIANT_FALSE;
        m_frame->GetEntry(each).dtm.As<IDtm>()->PrivateDialogEnabled(VARIANT_TRUE, &isAccepted);
    }
}

void Project::Connect()
{
    // Give the simulated multiplexer the polling address that is set in the DTM.
    std::int16_t address = 0;
    VARIANT_BOOL isKnown = VARIANT_FALSE;
    // Read again for each connection, so that an address changed in the DTM since the last one
    // takes effect. If the DTM supplies none, the address stays 0.
    m_frame->GetEntry(c_multiplexerSystemTag).dtm.As<ITavrelAccess>()->GetDTMShortAddress(&address, &isKnown);
    m_plant.SetMultiplexerAddress(static_cast<std::uint8_t>(address));
    m_frame->AdvanceDtm(c_multiplexerSystemTag, DtmStage::CommunicationSet);
}

// Returns while the search is still running. `progress` and `done` are called later, from the
// listener and from the message that it posts.
void Project::FindInstruments(std::function<void(const std::string& percent)> progress, std::function<void()> done)
{
    // The DTM reports the progress and the result of a search to the instrument list, so open a simulated list.
    const ComPtr<WindowlessControl> control =
        m_frame->OpenControl(c_multiplexerSystemTag, c_instrumentListControlProgId, u"instrument list");
    // Capture a plain pointer instead of the ComPtr. A control whose listener held a reference to
    // it would keep itself alive.
    control->SetCallListener([=, this, control = control.Get()](const PeerCall& call) {
        if (call.method != u"UpdateUI") return;
        const auto code = ParseNumber<std::int32_t>(call.arguments.at(0));
        if (code == DtmNotification::InstrumentListProgress) progress(ToUtf8(call.arguments.at(1)));
        if (code != DtmNotification::NewInstrumentList) return;
        // Read the list now, because the posted message does not keep `call`.
        ReadInstrumentList(call.arguments.at(1));
        // Close the control later, because it is still handling this call.
        m_messageReceiver.Post([=, this] {
            // Removing the listener destroys its captures, but this message has its own copies of
            // `control` and `done`. Use the pointer before CloseControl, which may release the
            // control.
            control->SetCallListener(nullptr);
            m_frame->CloseControl(u"instrument list");
            AddInstruments();
            done();
        });
    });

    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    // Starts the search. The listener is already set, so it also receives reports that arrive
    // during this call.
    m_frame->GetEntry(c_multiplexerSystemTag).dtm.As<ITavrelAccess>()->RefreshInstrumentList(&isAccepted);
    if (isAccepted != VARIANT_TRUE) throw std::runtime_error("The DTM has rejected the search for instruments");
}

void Project::ReadInstrumentList(std::u16string_view document)
{
    // Adds to the instruments already present, so a search should start only while the list is
    // empty, as PlantWindow::Connect ensures.
    for (const XmlNode& entry : LoadXml(document).document.Select(u"//Instrument"))
        m_instruments.push_back(std::make_unique<Instrument>(entry, m_frame->Log()));
}

// The channel id, such as Channel_007, ties everything together: it is the instrument's system tag
// in the frame, the end of its channel path, the key of the channel in the dictionary and the name
// of the child in the topology.
void Project::AddInstruments()
{
    ComPtr<IChannelDictionary> channels;
    ThrowIfFailed(m_frame->GetEntry(c_multiplexerSystemTag).dtm.As<IDtmChannel>()->GetChannels(channels.Out()));
    for (const auto& instrument : m_instruments) {
        const Text& id = instrument->ChannelId();
        m_frame->AddDtm({.systemTag = id,
                         .dtm = instrument->Dtm()->Identity(),
                         .channelPath = Text(c_multiplexerSystemTag) + u"/" + id});
        ComPtr<IFdtChannel> channel;
        ThrowIfFailed(channels->GetItem(&Variant(id).Get(), channel.Out()));
        const auto topology = channel.As<IFdtChannelSubTopology>();
        VARIANT_BOOL isAllowed = VARIANT_FALSE;
        // Ask the channel before adding the child. A refusal ends the loop with an exception, and
        // the remaining instruments get no channel.
        topology->ValidateAddChild(Bstr(id).Get(), &isAllowed);
        if (isAllowed != VARIANT_TRUE) throw std::runtime_error(ToUtf8(id) + " does not accept a device");
        topology->OnAddChild(Bstr(id).Get());
        // From here on the instrument's DTM can communicate through the multiplexer. This must
        // happen before `done` is called, because the callers then start to read.
        instrument->Dtm()->SetChannel(channel.As<IFdtCommunication>());
    }
}

void Project::CallInstruments(void (Instrument::*function)(std::function<void()> done), std::function<void()> done)
{
    if (m_instruments.empty()) return done();
    // Set the full count before the loop, because an instrument that fails at once calls back
    // during the loop. With 12 instruments, the twelfth callback brings the count to 0 and calls
    // `done`. The count is shared, so start the next round only after `done`.
    m_pendingInstrumentCalls = m_instruments.size();
    for (const auto& instrument : m_instruments)
        (*instrument.*function)([=, this] {
            if (--m_pendingInstrumentCalls == 0) done();
        });
}

bool Project::StartMethod(std::u16string_view methodName)
{
    // Stays false if the call fails without setting it, so a failed call counts as not started.
    VARIANT_BOOL isStarted = VARIANT_FALSE;
    m_frame->GetEntry(c_multiplexerSystemTag)
        .dtm.As<IMethodInteraction>()
        ->StartMethod(Bstr(c_onlineControlProgId).Get(), Bstr(methodName).Get(), &isStarted);
    return isStarted == VARIANT_TRUE;
}

// Requests both cancellations without checking whether a method or a search is running, and
// ignores whether they were accepted.
void Project::CancelMethodAndSearch()
{
    VARIANT_BOOL ignored = VARIANT_FALSE;
    m_frame->GetEntry(c_multiplexerSystemTag).dtm.As<IMethodInteraction>()->AbortMethod(nullptr, &ignored);
    m_frame->GetEntry(c_multiplexerSystemTag).dtm.As<ITavrelAccess>()->CancelRefreshInstrumentList(&ignored);
}

Text Project::GetTranslatedText(std::u16string_view key) const
{
    Bstr text;
    m_frame->GetEntry(c_multiplexerSystemTag)
        .dtm.As<IDTMBaseServices>()
        ->GetTranslatedText(Bstr(key).Get(), text.Out());
    return Text(text);
}

// Releases only the multiplexer's communication. m_instruments stays filled, so PlantWindow can
// connect again and read without a new search.
void Project::Disconnect() { m_frame->ReleaseCommunication(c_multiplexerSystemTag); }
