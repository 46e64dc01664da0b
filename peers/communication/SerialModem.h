// The way from a communication DTM to its devices through a modem: HART frames, which the serial server sends and
// receives. It lives on the thread that makes it, and the answers come there.
#pragma once

#include "fdt/ISerialComms.h"
#include "fdt/ISerialCommsCallback.h"
#include "peers/multiplexer/HartFrame.h"
#include "platform/ComObject.h"

#include <deque>

class SerialModem final : public ComObject<ISerialCommsCallback>
{
public:
    struct Port
    {
        std::int32_t number; // Of COM<number>.
        const char16_t* baudRate = u"1200";
        const char16_t* parity = u"o";
        const char16_t* dataBits = u"8";
        const char16_t* stopBits = u"1";
    };
    explicit SerialModem(const Port& port); // Throws ComError if the port cannot be opened.

    // Nothing stands for silence, and for whatever is no answer to this request.
    using Done = std::function<void(std::optional<Multiplexer::Reply> reply)>;
    void Exchange(const Multiplexer::Address& address, std::uint8_t command, Bytes data, Done done);

    void Close() { m_server = nullptr; } // Until then the two hold each other.

private:
    void Start() override;

    HRESULT OnError(std::int32_t code) override;
    HRESULT OnResponse(VARIANT frame) override;

    struct Request
    {
        HartFrame frame;
        Done done;
    };
    Request TakeOldest(); // The server answers in the order of the requests.

    ComPtr<ISerialComms> m_server;
    std::deque<Request> m_requests;
};
