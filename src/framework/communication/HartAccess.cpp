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

SchemaVersion GetInstalledSchemaVersion()
{
    SchemaVersion version;
    try {
        // Load any valid document, because the parser adds the schema version to it as a default attribute.
        const Text request = CHartXMLBuilder().BuildConnectRequest(u"tag", 1, u"systag");
        const XmlDocument document = GetXMLLoader().LoadFromString(request, true);
        version.Parse(CXMLUtilities::GetAttributeValue(document, u"//FDT", u"schemaVersion"));
    } catch (...) { // The schema files are missing or have no version, so return 0.0.0.0.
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

CParentConnection& CHartAccess::GetConnection(const SourceLocation& here) const
{
    if (!m_connection) throw CBaseException(here, BaseErrorCode::NotInitialized);
    return *m_connection;
}

// Sends a request by calling `sendRequest` with a new invoke id. Then waits for the response and returns it.
template <typename Request>
CHartXMLExtractor CHartAccess::SendAndWait(Request sendRequest, std::optional<std::chrono::milliseconds> timeout)
{
    const Text invokeId = NewGuidText();
    sendRequest(invokeId);

    CCommunicationRequest response;
    const CResponseQueue::Result result = m_connection->WaitForResponse(invokeId, response, timeout);
    if (result != CResponseQueue::Result::ResponseReceived || response.IsAborted())
        throw CBaseException(u"CHartAccess::Ask", BaseErrorCode::NoResponse,
                             NumberToText(static_cast<std::int32_t>(result)));
    return ReadResponse(response.GetResponse());
}

void CHartAccess::Connect(const SchemaVersion& callerVersion)
try {
    m_schemaVersion = callerVersion;
    CParentConnection& connection = GetConnection(u"CHartAccess::Connect");
    connection.ClearRequests();
    m_schemaVersion = std::min(m_schemaVersion, GetInstalledSchemaVersion());
    const Text request = BuildConnectRequest(m_schemaVersion);
    SendAndWait([&](const Text& invokeId) { connection.ConnectRequest(invokeId, c_hartProtocolId, request); });

    if (connection.GetConnectionReference().empty() || connection.GetConnectionState() != ProviderState::Connected)
        throw CBaseException(u"CHartAccess::Connect", BaseErrorCode::NotConnected);
    m_schemaVersion = std::min(m_schemaVersion, connection.GetParentVersion());
} catch (...) {
    RethrowException(u"CHartAccess::Connect");
}

Text CHartAccess::DataExchange(std::uint8_t command, HARTStatus& status, std::u16string_view request)
try {
    CParentConnection& connection = GetConnection(u"CHartAccess::DataExchange");
    const Text document =
        CHartXMLBuilder().BuildDataExchangeRequest(command, connection.GetConnectionReference(), request);
    const CHartXMLExtractor response =
        SendAndWait([&](const Text& invokeId) { connection.TransactionRequest(invokeId, document, false); });
    const HARTStatus responseStatus = response.GetStatusBytes();
    Text bytes = response.GetByteArray();
    status = responseStatus; // Set last, so that `status` stays unchanged if the response is invalid.
    return bytes;
} catch (...) {
    RethrowException(u"CHartAccess::DataExchange");
}

void CHartAccess::Disconnect(std::optional<std::chrono::milliseconds> timeout)
try {
    CParentConnection& connection = GetConnection(u"CHartAccess::Disconnect");
    const Text document = CHartXMLBuilder().BuildDisconnectRequest(connection.GetConnectionReference());
    SendAndWait([&](const Text& invokeId) { connection.DisconnectRequest(invokeId, document); }, timeout);
} catch (...) {
    RethrowException(u"CHartAccess::Disconnect");
}

void CHartAccess::Abort() noexcept
try {
    CParentConnection& connection = GetConnection(u"CHartAccess::Abort");
    connection.Abort(CHartXMLBuilder().BuildAbort(connection.GetConnectionReference()));
} catch (...) {
    LogException({});
}
