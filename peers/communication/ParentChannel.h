// A communication DTM's channel, as a parent offers it: it takes connections to HART devices and sends them commands.
// It lives on the thread that makes it. What stands behind it is one function, such as Multiplexer::Exchange.
//
//     const auto parent = MakeObject<ParentChannel>(frame->Log(), devices);
//     parent->AnswerWhen(ParentChannel::When::Told);
//     ...
//     parent->Answer();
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
    using Devices = std::function<std::optional<Multiplexer::Reply>(
        const Multiplexer::Address& address, std::uint8_t command, std::span<const std::uint8_t> data)>;

    // Its calls stand in the log as "parent.ConnectRequest(...)" and so on.
    ParentChannel(std::shared_ptr<CallLog> log, Devices devices);

    // Reaches its devices through a modem from now on, in place of that function. They answer when they do.
    void UseModem(const SerialModem::Port& port) { m_modem = MakeObject<SerialModem>(port); }

    enum class When
    {
        WithinTheCall,
        Afterwards, // When its thread dispatches next.
        Told,
        Never
    };
    void AnswerWhen(When when) { m_when = when; }
    bool Answer(); // The oldest request that waits. False if there is none.

    // In place of its own: the text of the next connect answers, and the document that names its version (none: it
    // answers as old parents do).
    void SetConnectResponse(std::optional<Text> response) { m_connectResponse = std::move(response); }
    void SetVersion(std::optional<Text> document) { m_version = std::move(document); }

    // Closes a connection, by default the newest. Whoever has that hears also of a reference that nobody has.
    void AbortConnection(std::optional<Text> reference = std::nullopt);

    // Hears from now on when the first one connects, and when the last one has gone.
    void OnUse(std::function<void(bool isUsed)> listener) { m_onUse = std::move(listener); }

    // It keeps every callback that it ever got until then.
    void LetGoOfCallbacks() { m_connections.clear(); }

private:
    ~ParentChannel() override
    {
        if (m_modem) m_modem->Close();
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

    Variant Accept(std::function<void()> answer);
    void AnswerConnect(const Text& invokeId, const Connection& made);
    void FindLongAddress(const Text& invokeId, const Text& reference);
    void AnswerTransaction(const Text& invokeId, const Text& request);
    void Respond(const Text& invokeId, const Text& reference, std::uint8_t command,
                 const std::optional<Multiplexer::Reply>& reply);
    Connection* Find(std::u16string_view reference);
    ComPtr<IFdtCommunicationEvents> Close(Connection& connection);
    void TellOfUse();

    const Devices m_devices;
    ComPtr<SerialModem> m_modem; // Null if there is none.
    When m_when = When::WithinTheCall;
    std::optional<Text> m_connectResponse;
    std::optional<Text> m_version;
    std::deque<Connection> m_connections; // The oldest first.
    int m_connected = 0;
    std::function<void(bool isUsed)> m_onUse;
    bool m_isUsed = false;
    std::deque<std::function<void()>> m_waiting;
    MessageReceiver m_later;
};
