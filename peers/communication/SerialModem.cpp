/*
 * Turns HART commands into frames for the serial server and matches the server's callbacks to the
 * commands that caused them. Exchange() queues a request and sends its frame; OnResponse() or
 * OnError() later takes the oldest request and passes its handler a response or nullopt. Requests
 * are paired with callbacks by order alone, so a callback must consume exactly one request.
 */
#include "peers/communication/SerialModem.h"

#include "platform/ClassRegistry.h"

#include <algorithm>

SerialModem::SerialModem(const Port& port)
    : m_server(ClassRegistry::Create(u"Sarnoth.Communication").As<ISerialComms>())
{
    VARIANT_BOOL isOpen = VARIANT_FALSE;
    ThrowIfFailed(m_server->OpenPort(port.number, Bstr(port.baudRate).Get(), Bstr(port.parity).Get(),
                                     Bstr(port.dataBits).Get(), Bstr(port.stopBits).Get(), &isOpen));
    if (isOpen != VARIANT_TRUE) throw ComError(E_FAIL, {.description = u"The serial port cannot be opened."});
}

void SerialModem::FinishConstruction() { ThrowIfFailed(m_server->RegisterCallback(Identity())); }

void SerialModem::Exchange(const Multiplexer::Address& address, std::uint8_t command, Bytes data, ResponseHandler done)
{
    constexpr std::uint8_t c_addressBits = 0x3F;
    HartFrame frame{HartFrame::c_requestType, address, command, std::move(data)};
    // Clears the two highest bits of the first address byte, so 0xA6 becomes 0x26. OnResponse()
    // compares the response with this masked address.
    frame.address.bytes[0] &= c_addressBits;
    constexpr std::size_t c_preambles = 20;
    const Variant bytes(frame.ToBytes(c_preambles));
    // Queued before sending, so that a callback during SendFrame() already finds its request.
    m_requests.push_back({std::move(frame), std::move(done)});
    ThrowIfFailed(m_server->SendFrame(bytes.Get(), VARIANT_FALSE));
}

SerialModem::Request SerialModem::TakeOldestRequest()
{
    Request request = std::move(m_requests.front());
    m_requests.pop_front();
    return request;
}

HRESULT SerialModem::OnError(std::int32_t)
{
    TakeOldestRequest().onResponse(std::nullopt);
    return S_OK;
}

HRESULT SerialModem::OnResponse(VARIANT bytes)
{
    const Request request = TakeOldestRequest();
    std::vector<std::uint8_t> received = VariantToBytes(bytes);
    const std::optional<HartFrame> response = HartFrame::ExtractFirst(received);
    // The first two data bytes become separate fields of the response, so five bytes leave three
    // as data, and fewer than two do not fit.
    const bool fits = response && response->type == HartFrame::c_responseType &&
                      response->command == request.frame.command && response->address == request.frame.address &&
                      response->data.size() >= 2;
    if (fits)
        request.onResponse(Multiplexer::Response{
            response->data[0], response->data[1], {response->data.begin() + 2, response->data.end()}});
    else // The response may belong to an earlier request that timed out.
        request.onResponse(std::nullopt);
    return S_OK;
}
