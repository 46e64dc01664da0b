#include "DtmJobs/HARTDisconnectJob.h"

#include "DtmJobs/HARTConnectJob.h"
#include "core/MuxKX20Communication.h"
#include "framework/channels/IConnectionList.h"
#include "platform/Numbers.h"

#include <algorithm>

// A connection whose child has asked for its end, but has no answer yet.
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
    connection.SetProperty(c_closingProperty, u"1");
    const auto found = m_communication.GetDeviceInfos(m_loop);
    if (found.empty()) {
        Finish(CHartXMLBuilder::BuildCommunicationError(FdtCommunicationError::Abort, u""));
        Environment().ConnectionClosed(GetReference());
        return;
    }
    if (found.front()->IsConnected() && CountConnectionsOnLoop() == 0) DisconnectInstrument(*found.front());
    Finish(CHartXMLBuilder().BuildDisconnectResponse(GetReference()));
}

void CHARTDisconnectJob::DisconnectInstrument(DeviceInfo& instrument) const
{
    try {
        instrument.GetAccess().Disconnect();
    } catch (...) {
        ReportException(GetTag());
        instrument.GetAccess().Abort();
        m_communication.SignalError(u"exception_during_disconnecting_child");
    }
}

std::size_t CHARTDisconnectJob::CountConnectionsOnLoop() const
{
    const IConnectionList& connections = Environment().GetConnectionList();
    const std::vector<Text> references = connections.GetReferences();
    const Text loop = NumberToText(m_loop);
    return static_cast<std::size_t>(std::ranges::count_if(references, [&](const Text& reference) {
        const std::shared_ptr<IConnection> connection = connections.GetConnection(reference);
        return connection && connection->GetProperty(c_loopProperty) == loop &&
               connection->GetProperty(c_closingProperty).empty();
    }));
}
