// Sends HART commands to devices through a modem, for a communication DTM. The serial server transmits and receives the
// frames. This object belongs to the thread that creates it, and returns the responses on this thread.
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
        std::int32_t number; // The number of the COM port.
        const char16_t* baudRate = u"1200";
        const char16_t* parity = u"o";
        const char16_t* dataBits = u"8";
        const char16_t* stopBits = u"1";
    };
    explicit SerialModem(const Port& port); // Throws ComError if the port cannot be opened.

    // `reply` is empty if the device has not responded, or if the response does not match the request.
    using Done = std::function<void(std::optional<Multiplexer::Reply> reply)>;
    void Exchange(const Multiplexer::Address& address, std::uint8_t command, Bytes data, Done done);

    // Must be called at the end, because this object and the server hold references to each other.
    void Close() { m_server = nullptr; }

private:
    void Start() override;

    HRESULT OnError(std::int32_t code) override;
    HRESULT OnResponse(VARIANT frame) override;

    struct Request
    {
        HartFrame frame;
        Done done;
    };
    Request TakeOldest(); // The server processes the requests in their order.

    ComPtr<ISerialComms> m_server;
    std::deque<Request> m_requests;
};
