/*
 * Sets up a complete simulated system for the benchmarks and takes it down again. The constructor
 * fills the simulated multiplexer with instruments, starts the DTM on top of m_parent, lets the
 * DTM find the instruments, and then connects one child per loop. A child's request passes through
 * the DTM to m_parent, which gets the answer from m_multiplexer. The order matters: the
 * instruments must exist before the search, and the DTM must have a parent before it can
 * communicate.
 */
#include "bench/Gateway.h"

#include "common/Conversions.h"
#include "fdt/DtmNotification.h"
#include "fdt/IChannelDictionary.h"
#include "fdt/IDtmChannel.h"
#include "fdt/ITavrelAccess.h"
#include "fdt/UserInterfaces.h"
#include "platform/ClassRegistry.h"
#include "platform/Format.h"
#include "platform/Library.h"

#include <stdexcept>

void StartDtm(const FrameScope& frame, std::u16string_view deviceType, ComPtr<IFdtCommunication> parent)
{
    if (Failed(RegisterLibrary(u"Tavrel.so", LIBRARY_FOLDER))) throw std::runtime_error("Tavrel cannot be registered");
    frame->AddDtm({.systemTag = u"T1",
                   .dtm = ClassRegistry::Create(u"Tavrel.DTMCore"),
                   .deviceType = Text(deviceType),
                   .communication = std::move(parent)});
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
}

// The callback uses m_multiplexer through `this`. That works because m_multiplexer is declared
// before m_parent, so it is constructed earlier and destroyed later.
Gateway::Gateway(int loopCount)
    : m_parent(MakeObject<ParentChannel>(m_frame->Log(),
                                         [this](const auto&... request) { return m_multiplexer.Exchange(request...); }))
{
    const bool isSmall = loopCount <= 32;
    if (!isSmall) {
        m_multiplexer.SetModel(Multiplexer::Model::KX10);
        m_multiplexerAddress = 1;
        m_multiplexer.SetPollingAddress(m_multiplexerAddress);
    }
    for (int loop = 0; loop < loopCount; ++loop) {
        // The number must fit in a byte: 256 loops use 0 to 255. It is also the last byte of the
        // id, so that no two instruments have the same identity.
        const auto number = static_cast<std::uint8_t>(loop);
        m_multiplexer.AddInstrument(
            {.loop = number, .identity = {.manufacturer = 0xDE, .type = 0x11, .id = {1, 2, number}}});
    }
    StartDtm(m_frame, isSmall ? u"Zorvik KX20 Multiplexer" : u"Zorvik KX10 Multiplexer", m_parent);
    m_frame->AdvanceDtm(u"T1", DtmStage::CommunicationSet);
    FindInstruments();
    for (int loop = 0; loop < loopCount; ++loop)
        m_children.push_back(MakeObject<ChildDtm>(m_frame->Log(), Format(u"Channel_%03d", loop + 1)));
    AddChildren();
}

Gateway::~Gateway()
{
    m_frame->ShutDownDtm(u"T1");
    m_parent->ReleaseDtmReferences();
}

void Gateway::FindInstruments()
{
    // The control must be open before the refresh starts, because the wait below looks for a
    // notification to this control.
    m_frame->OpenControl(u"T1", c_instrumentListControlProgId, u"list");
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    m_frame->GetEntry(u"T1").dtm.As<ITavrelAccess>()->RefreshInstrumentList(&isAccepted);
    m_frame->WaitForCall(NotificationLinePrefix(u"list", DtmNotification::NewInstrumentList));
    m_frame->CloseControl(u"list");
    ClearLogs();
}

void Gateway::AddChildren()
{
    ComPtr<IChannelDictionary> channels;
    ThrowIfFailed(m_frame->GetEntry(u"T1").dtm.As<IDtmChannel>()->GetChannels(channels.Out()));
    // Child i gets the channel with the number i + 1, so the first child uses Channel_001.
    for (std::size_t i = 0; i < m_children.size(); ++i) {
        ComPtr<IFdtChannel> channel;
        ThrowIfFailed(channels->GetItem(&Variant(Format(u"Channel_%03u", i + 1)).Get(), channel.Out()));
        m_children[i]->SetChannel(channel.As<IFdtCommunication>());
        Connect(*m_children[i]);
    }
}

void Gateway::Connect(ChildDtm& child)
{
    Event hasResponded(Event::Reset::Manual);
    child.SetCallListener([&](const PeerCall&) { hasResponded.Set(); });
    if (!child.Connect(u"c")) throw std::runtime_error("A child cannot connect");
    WaitForObjectPumpingMessages(hasResponded);
    // The listener refers to the local event, so remove it before the event goes out of scope.
    child.SetCallListener(nullptr);
    // Any call from the parent ends the wait, even an error. Only a connection reference proves
    // success.
    if (child.ConnectionReference().empty()) throw std::runtime_error("A child is not connected");
    ClearLogs();
}

ComPtr<ChildDtm> Gateway::CreateDirectChild()
{
    // This child sends its commands to the multiplexer, not to an instrument. Let the multiplexer respond like an
    // instrument, so that the measured times are comparable.
    m_multiplexer.SetResponse(Multiplexer::c_self, c_readPrimaryVariable,
                              Multiplexer::Response{0, 0, *HartInstrument{}.ExecuteCommand(c_readPrimaryVariable)});
    const ComPtr<ChildDtm> child = MakeObject<ChildDtm>(m_frame->Log(), u"direct");
    child->address = CConversions::uchar_to_string(m_multiplexerAddress);
    child->SetChannel(m_parent);
    Connect(*child);
    return child;
}
