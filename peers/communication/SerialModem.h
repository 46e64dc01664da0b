// Sends HART commands to devices on a serial port, through the program's serial server.
#pragma once

#include "fdt/ISerialComms.h"
#include "fdt/ISerialCommsCallback.h"
#include "peers/multiplexer/HartFrame.h"
#include "platform/ComObject.h"

#include <deque>

// Use the modem on the thread that created it.
class SerialModem final : public ComObject<ISerialCommsCallback>
{
public:
    struct Port
    {
        std::int32_t number; // 1 for COM1.
        const char16_t* baudRate = u"1200";
        const char16_t* parity = u"o";
        const char16_t* dataBits = u"8";
        const char16_t* stopBits = u"1";
    };
    explicit SerialModem(const Port& port); // Throws ComError if the port cannot be opened.

    // Runs on the modem's thread. `response` is empty if the device did not send a matching response.
    using ResponseHandler = std::function<void(std::optional<Multiplexer::Response> response)>;
    void Exchange(const Multiplexer::Address& address, std::uint8_t command, Bytes data, ResponseHandler done);

    // Must be called when the modem is no longer needed, because the modem and the server hold references to each
    // other.
    void ReleaseServer() { m_server = nullptr; }

private:
    void FinishConstruction() override;

    HRESULT OnError(std::int32_t code) override;
    HRESULT OnResponse(VARIANT frame) override;

    struct Request
    {
        HartFrame frame;
        ResponseHandler onResponse;
    };
    Request TakeOldestRequest(); // The server completes requests in the order they were sent.

    ComPtr<ISerialComms> m_server;
    std::deque<Request> m_requests;
};
