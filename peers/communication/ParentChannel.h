// The channel of a simulated communication DTM, which connects DTMs to HART devices.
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

// Not thread-safe: use the channel only on the thread that created it.
class ParentChannel final : public ComObject<IFdtCommunication>, public Peer
{
public:
    // Simulates the devices: executes a command, or returns nullopt if no device responds.
    using ExchangeFunction = std::function<std::optional<Multiplexer::Response>(
        const Multiplexer::Address& address, std::uint8_t command, std::span<const std::uint8_t> data)>;

    // The log shows calls to this channel with the prefix "parent.", as in "parent.ConnectRequest(...)".
    ParentChannel(std::shared_ptr<CallLog> log, ExchangeFunction exchange);

    // Makes the channel send all further commands to devices on a serial port, instead of calling the constructor's
    // `exchange` function.
    void UseModem(const SerialModem::Port& port) { m_modem = MakeObject<SerialModem>(port); }

    // When the channel responds to a request.
    enum class ResponseTiming
    {
        BeforeReturn,
        AfterReturn, // Responds when the channel's thread next handles messages.
        OnDemand,    // Responds when RespondToOldestRequest() is called.
        Never
    };
    void SetResponseTiming(ResponseTiming when) { m_responseTiming = when; }

    // Responds to the oldest pending request. Returns false if no request is pending.
    bool RespondToOldestRequest();

    // Sets the XML document that the channel sends in response to every connect request. nullopt restores the default
    // response.
    void SetConnectResponse(std::optional<Text> response) { m_connectResponse = std::move(response); }

    // Sets the XML document that tells connecting DTMs the parent DTM's FDT version. By default (nullopt), the channel
    // reports no version, just like older parent DTMs.
    void SetFdtVersion(std::optional<Text> document) { m_fdtVersionDocument = std::move(document); }

    // Closes the connection `reference`, or by default the newest connection, and calls OnAbort() on its DTM. If
    // `reference` is unknown, calls OnAbort() on the newest connection's DTM, but closes no connection.
    void AbortConnection(std::optional<Text> reference = std::nullopt);

    // Calls `listener` when the first connection opens and when the last one closes.
    void SetUsageListener(std::function<void(bool isUsed)> listener) { m_usageListener = std::move(listener); }

    // Releases all DTMs that have used this channel. The channel keeps references even to disconnected DTMs.
    void ReleaseDtmReferences() { m_connections.clear(); }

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
    void RequestLongAddress(const Text& invokeId, const Text& reference);
    void ExecuteTransaction(const Text& invokeId, const Text& request);
    void SendTransactionResponse(const Text& invokeId, const Text& reference, std::uint8_t command,
                                 const std::optional<Multiplexer::Response>& response);
    Connection* FindConnection(std::u16string_view reference);
    ComPtr<IFdtCommunicationEvents> CloseConnection(Connection& connection);
    void UpdateUsage();

    const ExchangeFunction m_exchange;
    ComPtr<SerialModem> m_modem; // If null, the channel calls m_exchange instead.
    ResponseTiming m_responseTiming = ResponseTiming::BeforeReturn;
    std::optional<Text> m_connectResponse;
    std::optional<Text> m_fdtVersionDocument;
    std::deque<Connection> m_connections; // Oldest first, including closed connections.
    int m_lastConnectionNumber = 0;
    std::function<void(bool isUsed)> m_usageListener;
    bool m_isUsed = false;
    std::deque<std::function<void()>> m_pendingResponses;
    MessageReceiver m_messageReceiver;
};
