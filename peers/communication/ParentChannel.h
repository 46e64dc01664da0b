// The channel of a simulated communication DTM. Other DTMs use it to connect to HART devices and to send commands to
// them. The devices are simulated by a function, such as Multiplexer::Exchange. The channel belongs to the thread that
// creates it.
//
//     const auto parent = MakeObject<ParentChannel>(frame->Log(), devices);
//     parent->SetResponseTime(ParentChannel::ResponseTime::OnDemand);
//     ...
//     parent->RespondToOldestRequest();
#pragma once

#include "peers/communication/SerialModem.h"
#include "peers/frame/Peer.h"
#include "peers/multiplexer/Multiplexer.h"

#include "fdt/IFdtCommunication.h"

#include "platform/ComObject.h"
#include "platform/MessageReceiver.h"

#include <deque>
#include <functional>
#include <optional>

class ParentChannel final : public ComObject<IFdtCommunication>, public Peer
{
public:
    using ExchangeFunction = std::function<std::optional<Multiplexer::Response>(
        const Multiplexer::Address& address, std::uint8_t command, std::span<const std::uint8_t> data)>;

    // The log contains the calls of this channel as "parent.ConnectRequest(...)" and so on.
    ParentChannel(std::shared_ptr<CallLog> log, ExchangeFunction exchange);

    // From now on, sends all commands through a serial modem instead of calling `exchange`. The responses arrive when
    // the devices have sent them.
    void UseModem(const SerialModem::Port& port) { m_modem = MakeObject<SerialModem>(port); }

    // Determines when the channel responds to a request.
    enum class ResponseTime
    {
        WithinTheCall,
        AfterTheCall, // The next time the thread processes its messages.
        OnDemand,     // When RespondToOldestRequest() is called.
        Never
    };
    void SetResponseTime(ResponseTime when) { m_responseTime = when; }

    // Responds to the oldest pending request. Returns false if there is none.
    bool RespondToOldestRequest();

    // SetConnectResponse sets the document that is sent in response to each connect request. Without a document, the
    // channel creates the response itself. SetFdtVersion sets the document with the FDT version of the parent. Without
    // a version, the channel behaves like an older parent, which does not report its version.
    void SetConnectResponse(std::optional<Text> response) { m_connectResponse = std::move(response); }
    void SetFdtVersion(std::optional<Text> document) { m_fdtVersion = std::move(document); }

    // Closes a connection, by default the newest one, and calls OnAbort of its owner. If `reference` is unknown, no
    // connection is closed, but the owner of the newest connection still receives OnAbort with this reference.
    void AbortConnection(std::optional<Text> reference = std::nullopt);

    // Sets a function that is called when the first connection is opened and when the last one is closed.
    void SetUsageListener(std::function<void(bool isUsed)> listener) { m_usageListener = std::move(listener); }

    // Releases the references to all DTMs that have ever connected. The channel keeps them even after a disconnect.
    void ReleaseCallbacks() { m_connections.clear(); }

private:
    ~ParentChannel() override
    {
        if (m_modem) m_modem->ReleaseServer();
    }

    struct Connection
    {
        Text reference;
        Multiplexer::Address address;
        ComPtr<IFdtCommunicationEvents> callback;
        bool isOpen = true;
    };

    HRESULT ConnectRequest(IFdtCommunicationEvents* callback, BSTR invokeId, BSTR protocolId, BSTR request,
                           VARIANT_BOOL* result) override;
    HRESULT DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result) override;
    HRESULT TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result) override;
    HRESULT Abort(BSTR request) override;
    HRESULT GetSupportedProtocols(BSTR* protocols) override;
    HRESULT SequenceBegin(BSTR request, VARIANT_BOOL* result) override;
    HRESULT SequenceStart(BSTR request, VARIANT_BOOL* result) override;
    HRESULT SequenceEnd(BSTR request, VARIANT_BOOL* result) override;

    Variant AcceptRequest(std::function<void()> sendResponse);
    void SendConnectResponse(const Text& invokeId, const Connection& connection);
    void FindLongAddress(const Text& invokeId, const Text& reference);
    void ExecuteTransaction(const Text& invokeId, const Text& request);
    void SendTransactionResponse(const Text& invokeId, const Text& reference, std::uint8_t command,
                                 const std::optional<Multiplexer::Response>& response);
    Connection* FindConnection(std::u16string_view reference);
    ComPtr<IFdtCommunicationEvents> CloseConnection(Connection& connection);
    void UpdateUsage();

    const ExchangeFunction m_exchange;
    ComPtr<SerialModem> m_modem; // Null if m_exchange is used.
    ResponseTime m_responseTime = ResponseTime::WithinTheCall;
    std::optional<Text> m_connectResponse;
    std::optional<Text> m_fdtVersion;
    std::deque<Connection> m_connections; // The oldest first.
    int m_lastConnectionNumber = 0;
    std::function<void(bool isUsed)> m_usageListener;
    bool m_isUsed = false;
    std::deque<std::function<void()>> m_pendingResponses;
    MessageReceiver m_messageReceiver;
};
