/*
 * Plays the parent channel that a DTM communicates through. Each request hands a function that
 * sends its response to AcceptRequest(), which runs it at once, later, on demand or not at all.
 * Transactions go to m_modem if there is one, and otherwise to m_exchange; the answer travels back
 * through the callback stored with the connection. Because a response may run long after its
 * request, these functions keep copies of the ids and look up the connection again by its
 * reference.
 */
#include "peers/communication/ParentChannel.h"

#include "common/Conversions.h"
#include "fdt/IFdtCommunicationEvents2.h"
#include "platform/Xml.h"

#include <algorithm>

namespace {

// Returns an empty text if the node does not exist, so callers cannot tell a missing value from an
// empty one.
Text Read(const XmlNode& document, std::u16string_view path)
{
    const XmlNode node = document.SelectOne(path);
    return node ? node.InnerText() : Text();
}

// A missing or empty value counts as 0.
std::uint8_t ReadByte(const XmlNode& document, std::u16string_view path)
{
    const Text text = Read(document, path);
    return text.empty() ? std::uint8_t{0} : CConversions::to_uchar(text);
}

// A long address fills all five bytes: manufacturer 222, type 17 and the address bytes 1, 2, 3
// become {222, 17, 1, 2, 3}. A short address uses only the first byte, and the others stay 0.
Multiplexer::Address ReadAddress(const XmlNode& request)
{
    Multiplexer::Address address{};
    address.isLong = static_cast<bool>(request.SelectOne(u"//LongAddress"));
    if (address.isLong) {
        address.bytes = {ReadByte(request, u"//@manufacturerId"), ReadByte(request, u"//@deviceTypeId"),
                         ReadByte(request, u"//@address1"), ReadByte(request, u"//@address2"),
                         ReadByte(request, u"//@address3")};
    } else {
        address.bytes[0] = ReadByte(request, u"//@shortAddress");
    }
    return address;
}

// Inserts the content as it is, so callers must escape any text in it that comes from a request.
Text HartDocument(const Text& content)
{
    return u"<FDT xmlns='x-schema:FDTHARTCommunicationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>" +
           content + u"</FDT>";
}

Text ErrorDocument(std::u16string_view error)
{
    return u"<FDT xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:CommunicationError communicationError='" +
           Text(error) + u"' tag='parent'/></FDT>";
}

// Returns the invoke id in uppercase, as some real communication DTMs do.
Bstr GetResponseInvokeId(Text invokeId)
{
    // Changes only the letters a to z: "c1" becomes "C1". A DTM must therefore ignore case when it
    // matches a response to its request.
    for (char16_t& unit : invokeId) {
        if (unit >= u'a' && unit <= u'z') unit = static_cast<char16_t>(unit - u'a' + u'A');
    }
    return Bstr(invokeId);
}

} // namespace

ParentChannel::ParentChannel(std::shared_ptr<CallLog> log, ExchangeFunction exchange)
    : Peer(std::move(log), u"parent"),
      m_exchange(std::move(exchange))
{
}

// Calls `sendResponse` at the time chosen with SetResponseTiming(). Returns true to accept the request.
Variant ParentChannel::AcceptRequest(std::function<void()> sendResponse)
{
    switch (m_responseTiming) {
    case ResponseTiming::BeforeReturn:
        // The DTM gets its response while its own request call is still running.
        sendResponse();
        break;
    case ResponseTiming::AfterReturn:
        m_messageReceiver.Post(std::move(sendResponse));
        break;
    case ResponseTiming::OnDemand:
        m_pendingResponses.push_back(std::move(sendResponse));
        break;
    case ResponseTiming::Never:
        // The request still counts as accepted, so the DTM waits for a response that does not
        // come.
        break;
    }
    return true;
}

bool ParentChannel::RespondToOldestRequest()
{
    if (m_pendingResponses.empty()) return false;
    // Take the function out of the queue before calling it. The DTM may react to the response with
    // a new request, which changes the queue.
    const std::function<void()> sendResponse = std::move(m_pendingResponses.front());
    m_pendingResponses.pop_front();
    sendResponse();
    return true;
}

// Also finds connections that are closed, because closing only clears isOpen. Returns null if the
// reference is unknown.
ParentChannel::Connection* ParentChannel::FindConnection(std::u16string_view reference)
{
    const auto found =
        std::ranges::find_if(m_connections, [&](const Connection& each) { return each.reference == reference; });
    return found == m_connections.end() ? nullptr : &*found;
}

// Returns the connection's callback, so that the caller can notify the DTM.
ComPtr<IFdtCommunicationEvents> ParentChannel::CloseConnection(Connection& connection)
{
    connection.isOpen = false;
    // Happens before the caller notifies the DTM, so the usage listener hears about the change
    // first.
    UpdateUsage();
    return connection.callback;
}

void ParentChannel::UpdateUsage()
{
    const bool isUsed = std::ranges::any_of(m_connections, &Connection::isOpen);
    // Stores the new state before calling the listener, and calls it only if the state differs
    // from the old one. A second connection therefore causes no call, and neither does closing one
    // of two.
    if (std::exchange(m_isUsed, isUsed) != isUsed && m_usageListener) m_usageListener(isUsed);
}

HRESULT ParentChannel::ConnectRequest(IFdtCommunicationEvents* callback, BSTR invokeId, BSTR protocolId, BSTR request,
                                      VARIANT_BOOL* result)
{
    return HandleCall(u"ConnectRequest", {invokeId, protocolId, request}, result, [&] {
        // The counter goes up with each request, so no two connections share a reference.
        const Text reference = u"AB-" + CConversions::int_to_string(++m_lastConnectionNumber);
        // Add the connection before the response is scheduled, because the response may be sent
        // immediately and looks the connection up.
        m_connections.push_back({reference, ReadAddress(LoadXml(View(request)).document), callback});
        UpdateUsage();
        return AcceptRequest([this, id = ToText(invokeId), reference] {
            const Connection* connection = FindConnection(reference);
            // Only a modem needs the long address. Without one, or if the DTM has already given a
            // long address, the response can be sent right away.
            if (connection && m_modem && !connection->address.isLong)
                RequestLongAddress(id, reference);
            else if (connection)
                SendConnectResponse(id, *connection);
        });
    });
}

// Reads the device's long address with command 0. Real devices require the long address for all further commands.
void ParentChannel::RequestLongAddress(const Text& invokeId, const Text& reference)
{
    constexpr std::uint8_t c_identify = 0;
    // The caller has just found this connection, so the lookup cannot return null here. Inside the
    // callback it can, because the modem may answer later.
    m_modem->Exchange(FindConnection(reference)->address, c_identify, {}, [=, this](const auto& response) {
        Connection* const connection = FindConnection(reference);
        if (!connection) return;
        // The last byte used below has the index 11, so a shorter response is as useless as none.
        if (!response || response->data.size() < 12) {
            const Bstr error(ErrorDocument(u"noConnection"));
            // Closes the connection first and then reports the failure as the response to the
            // connect request.
            CloseConnection(*connection)->OnConnectResponse(GetResponseInvokeId(invokeId).Get(), error.Get());
            return;
        }
        const Bytes& identity = response->data;
        // Uses the same order as ReadAddress(): manufacturer, device type, and the three bytes of
        // the device's id.
        connection->address = {true, {identity[1], identity[2], identity[9], identity[10], identity[11]}};
        SendConnectResponse(invokeId, *connection);
    });
}

void ParentChannel::SendConnectResponse(const Text& invokeId, const Connection& connection)
{
    // Reports the short address 0, whichever address the DTM asked for. A test can replace the
    // whole document through m_connectResponse.
    const Text defaultResponse =
        HartDocument(u"<ConnectResponse fdt:tag='' preambleCount='5' primaryMaster='1' "
                     u"communicationReference='" +
                     connection.reference + u"'><ShortAddress shortAddress='0'/></ConnectResponse>");
    const Bstr id = GetResponseInvokeId(invokeId);
    const Bstr response(m_connectResponse.value_or(defaultResponse));
    const ComPtr<IFdtCommunicationEvents> callback = connection.callback;
    // With a version document, the response goes through the newer interface, which the DTM's
    // callback must then support.
    if (m_fdtVersionDocument)
        callback.As<IFdtCommunicationEvents2>()->OnConnectResponse2(id.Get(), Bstr(*m_fdtVersionDocument).Get(),
                                                                    response.Get());
    else
        callback->OnConnectResponse(id.Get(), response.Get());
}

HRESULT ParentChannel::DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result)
{
    return HandleCall(u"DisconnectRequest", {invokeId, request}, result, [&]() -> Variant {
        const Text reference = Read(LoadXml(View(request)).document, u"//@communicationReference");
        // Refuses an unknown reference immediately, so no response follows.
        if (!FindConnection(reference)) return false;
        return AcceptRequest([this, id = ToText(invokeId), reference] {
            const Text response =
                HartDocument(u"<DisconnectResponse communicationReference='" + EscapeXml(reference) + u"'/>");
            // Look the connection up again, because the response may be sent much later than the
            // request.
            if (Connection* const found = FindConnection(reference))
                CloseConnection(*found)->OnDisconnectResponse(GetResponseInvokeId(id).Get(), Bstr(response).Get());
        });
    });
}

HRESULT ParentChannel::TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result)
{
    return HandleCall(u"TransactionRequest", {invokeId, request}, result, [&] {
        // Copy both strings, because they belong to the caller, who may free them as soon as this
        // call returns.
        return AcceptRequest(
            [this, id = ToText(invokeId), document = ToText(request)] { ExecuteTransaction(id, document); });
    });
}

void ParentChannel::ExecuteTransaction(const Text& invokeId, const Text& request)
{
    const XmlDocument document = LoadXml(request).document;
    const Text reference = Read(document, u"//@communicationReference");
    const Connection* connection = FindConnection(reference);
    // The request has already been accepted at this point, so a transaction with an unknown
    // reference simply gets no response.
    if (!connection) return;
    const std::uint8_t command = ReadByte(document, u"//@commandNumber");
    const Bytes data = CConversions::to_byte_array(Read(document, u"//@byteArray"), true);
    // The modem delivers its response through a callback, while m_exchange returns it directly.
    // Both ways end in SendTransactionResponse().
    if (m_modem)
        m_modem->Exchange(connection->address, command, data, [=, this](const auto& response) {
            SendTransactionResponse(invokeId, reference, command, response);
        });
    else
        SendTransactionResponse(invokeId, reference, command, m_exchange(connection->address, command, data));
}

void ParentChannel::SendTransactionResponse(const Text& invokeId, const Text& reference, std::uint8_t command,
                                            const std::optional<Multiplexer::Response>& response)
{
    const Connection* connection = FindConnection(reference);
    if (!connection) return;
    const ComPtr<IFdtCommunicationEvents> callback = connection->callback;
    // This document remains if the instrument gave no response.
    Text document = ErrorDocument(u"timeout");
    if (response) {
        // The highest bit of the status tells the two kinds apart: 0x82 is a communication error,
        // while 0x05 is the instrument's own response code.
        const std::u16string_view kind = response->status & 0x80 ? u"CommunicationStatus" : u"CommandResponse";
        const Text data =
            response->data.empty() ? Text() : CConversions::to_hex_string(response->data.data(), response->data.size());
        document = HartDocument(
            u"<DataExchangeResponse commandNumber='" + CConversions::uchar_to_string(command) +
            u"' communicationReference='" + EscapeXml(reference) + u"'><fdt:CommunicationData byteArray='" + data +
            u"'/><Status deviceStatus='" + CConversions::uchar_to_string(response->deviceStatus) + u"'><" + Text(kind) +
            u" value='" + CConversions::uchar_to_string(response->status) + u"'/></Status></DataExchangeResponse>");
    }
    callback->OnTransactionResponse(GetResponseInvokeId(invokeId).Get(), Bstr(document).Get());
}

// Without a reference, aborts the connection that was added last. Does nothing if there has been
// no connection.
void ParentChannel::AbortConnection(std::optional<Text> reference)
{
    if (m_connections.empty()) return;
    Connection& newest = m_connections.back();
    const Bstr name(reference.value_or(newest.reference));
    Connection* const connection = FindConnection(name);
    // If no connection has this reference, notify the newest connection's DTM anyway, to test how the DTM handles an
    // abort with an unknown reference.
    (connection ? CloseConnection(*connection) : newest.callback)->OnAbort(name.Get());
}

HRESULT ParentChannel::Abort(BSTR request)
{
    // The DTM itself ends the connection here, so its callback gets no OnAbort(). An unknown
    // reference changes nothing.
    if (Connection* const found = FindConnection(Read(LoadXml(View(request)).document, u"//@communicationReference")))
        CloseConnection(*found);
    return HandleCall(u"Abort", {request});
}

HRESULT ParentChannel::GetSupportedProtocols(BSTR* protocols)
{
    return HandleCall(u"GetSupportedProtocols", {}, protocols, [] {
        return Variant(u"<FDT xmlns='x-schema:DTMProtocolsSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
                       u"<fdt:BusCategories><fdt:BusCategory busCategory='036D1498-387B-11D4-86E1-00E0987270B9'/>"
                       u"</fdt:BusCategories></FDT>");
    });
}

// Like the two methods below, always answers false, so a DTM has to send its commands one by one.
HRESULT ParentChannel::SequenceBegin(BSTR request, VARIANT_BOOL* result)
{
    return HandleCall(u"SequenceBegin", {request}, result, [] { return Variant(false); });
}

HRESULT ParentChannel::SequenceStart(BSTR request, VARIANT_BOOL* result)
{
    return HandleCall(u"SequenceStart", {request}, result, [] { return Variant(false); });
}

HRESULT ParentChannel::SequenceEnd(BSTR request, VARIANT_BOOL* result)
{
    return HandleCall(u"SequenceEnd", {request}, result, [] { return Variant(false); });
}
