#include "framework/communication/HartAccess.h"

#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"
#include "framework/communication/HARTStatus.h"
#include "framework/communication/ParentConnection.h"
#include "platform/Guid.h"
#include "platform/Numbers.h"

#include <algorithm>

namespace {

// The schema names its version as the default of an attribute.
SchemaVersion GetInstalledSchemaVersion()
{
    SchemaVersion version;
    try {
        const Text request = CHartXMLBuilder().BuildConnectRequest(u"tag", 1, u"systag");
        const XmlDocument document = GetXMLLoader().LoadFromString(request, true);
        version.Parse(CXMLUtilities::GetAttributeValue(document, u"//FDT", u"schemaVersion"));
    } catch (...) { // Without schemas, or with older ones, there is none.
    }
    return version;
}

CHartXMLExtractor ReadResponse(const Text& response)
{
    CHartXMLExtractor reader;
    reader.LoadXML(response);
    if (reader.GetNode(u"//fdt:CommunicationError", false))
        throw CBaseException(u"CHartAccess::ReadResponse", BaseErrorCode::CommunicationError, response);
    return reader;
}

} // namespace

CParentConnection& CHartAccess::Connection(const SourceLocation& here) const
{
    if (!m_connection) throw CBaseException(here, BaseErrorCode::NotInitialized);
    return *m_connection;
}

// `request` sends it under the invoke id that it gets.
template <typename Request>
CHartXMLExtractor CHartAccess::Ask(Request request, std::optional<std::chrono::milliseconds> longest)
{
    const Text invokeId = NewGuidText();
    request(invokeId);

    CCommunicationRequest answer;
    const CResponseQueue::Result result = m_connection->WaitForResponse(invokeId, answer, longest);
    if (result != CResponseQueue::Result::Answered || answer.IsAborted())
        throw CBaseException(u"CHartAccess::Ask", BaseErrorCode::NoResponse,
                             NumberToText(static_cast<std::int32_t>(result)));
    return ReadResponse(answer.GetResponse());
}

void CHartAccess::Connect(const SchemaVersion& wanted)
try {
    m_version = wanted;
    CParentConnection& connection = Connection(u"CHartAccess::Connect");
    connection.ClearRequests();
    m_version = std::min(m_version, GetInstalledSchemaVersion());
    const Text request = BuildConnectRequest(m_version);
    Ask([&](const Text& invokeId) { connection.ConnectRequest(invokeId, c_hartProtocolId, request); });

    if (connection.GetConnectionReference().empty() || connection.GetConnectionState() != ProviderState::Connected)
        throw CBaseException(u"CHartAccess::Connect", BaseErrorCode::NotConnected);
    m_version = std::min(m_version, connection.GetParentVersion());
} catch (...) {
    RethrowException(u"CHartAccess::Connect");
}

Text CHartAccess::DataExchange(std::uint8_t command, HARTStatus& status, std::u16string_view request)
try {
    CParentConnection& connection = Connection(u"CHartAccess::DataExchange");
    const Text document =
        CHartXMLBuilder().BuildDataExchangeRequest(command, connection.GetConnectionReference(), request);
    const CHartXMLExtractor answer =
        Ask([&](const Text& invokeId) { connection.TransactionRequest(invokeId, document, false); });
    const HARTStatus answered = answer.GetStatusBytes();
    Text bytes = answer.GetByteArray();
    status = answered; // Only once all has been read.
    return bytes;
} catch (...) {
    RethrowException(u"CHartAccess::DataExchange");
}

void CHartAccess::Disconnect(std::optional<std::chrono::milliseconds> longest)
try {
    CParentConnection& connection = Connection(u"CHartAccess::Disconnect");
    const Text document = CHartXMLBuilder().BuildDisconnectRequest(connection.GetConnectionReference());
    Ask([&](const Text& invokeId) { connection.DisconnectRequest(invokeId, document); }, longest);
} catch (...) {
    RethrowException(u"CHartAccess::Disconnect");
}

void CHartAccess::Abort() noexcept
try {
    CParentConnection& connection = Connection(u"CHartAccess::Abort");
    connection.Abort(CHartXMLBuilder().BuildAbort(connection.GetConnectionReference()));
} catch (...) {
    ReportException({});
}
