/*
 * Closes the connection of a child DTM, and disconnects the instrument itself only if no other
 * open connection uses it. DoExecute() marks the connection as closing, looks up the instrument
 * and counts the remaining connections with the same loop and address. If the instrument is no
 * longer there, the job answers with an abort error and reports the connection as closed.
 */
#include "DtmJobs/HARTDisconnectJob.h"

#include "DtmJobs/HARTConnectJob.h"
#include "core/MuxKX20Communication.h"
#include "framework/channels/IConnectionList.h"

#include <algorithm>

// A connection has this property while it is being closed.
static constexpr std::u16string_view c_closingProperty = u"IsClosing";

void CHARTDisconnectJob::Initialize(std::u16string_view invokeId, std::u16string_view request, std::int32_t loop)
{
    CHartXMLExtractor reader;
    reader.LoadXML(request);
    m_loop = loop;
    InitializeBase(invokeId, reader.GetCommunicationReference());
}

void CHARTDisconnectJob::DoExecute(IConnection& connection)
{
    // Must come before the count, which skips marked connections and thereby also this one. If two
    // jobs close the last two connections at the same time, neither counts a connection that is
    // already marked, so the instrument is not left connected because of it.
    connection.SetProperty(c_closingProperty, u"1");
    const std::shared_ptr<DeviceInfo> instrument = FindConnectedInstrument(m_communication, m_loop, connection);
    if (!instrument) {
        Finish(CHartXMLBuilder::BuildCommunicationError(FdtCommunicationError::Abort, u""));
        GetEnvironment().ConnectionClosed(GetCommunicationReference());
        return;
    }
    if (instrument->IsConnected() && CountOtherConnections(connection) == 0) DisconnectInstrument(*instrument);
    Finish(CHartXMLBuilder().BuildDisconnectResponse(GetCommunicationReference()));
}

void CHARTDisconnectJob::DisconnectInstrument(DeviceInfo& instrument) const
{
    // If the orderly disconnect throws, the connection is aborted instead. The exception is not
    // passed on, so DoExecute() still sends the normal disconnect response.
    try {
        instrument.GetHartAccess().Disconnect();
    } catch (...) {
        LogException(GetDTMTag());
        instrument.GetHartAccess().Abort();
        m_communication.SignalError(u"exception_during_disconnecting_child");
    }
}

std::size_t CHARTDisconnectJob::CountOtherConnections(const IConnection& connection) const
{
    const IConnectionList& connections = GetEnvironment().GetConnectionList();
    const std::vector<Text> references = connections.GetReferences();
    const Text loop = connection.GetProperty(c_loopNumberProperty);
    const Text instrument = connection.GetProperty(c_instrumentAddressProperty);
    return static_cast<std::size_t>(std::ranges::count_if(references, [&](const Text& reference) {
        // The connection may have been removed since the references were collected. It is then
        // null and does not count.
        const std::shared_ptr<IConnection> each = connections.GetConnection(reference);
        return each && each->GetProperty(c_loopNumberProperty) == loop &&
               each->GetProperty(c_instrumentAddressProperty) == instrument &&
               each->GetProperty(c_closingProperty).empty();
    }));
}
