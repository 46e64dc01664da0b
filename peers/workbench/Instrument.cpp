/*
 * Reads one instrument's measured value through its own DTM and formats it as a table row and as a
 * short display text. A request stores its callback in m_onDone, and the DTM's answers arrive in
 * HandleCall, which moves the request on from the connect response to the read command and then to
 * the transaction response. Success and failure both end in FinishRequest, which hands control
 * back to the caller. Only one request may be pending at a time, because a second one would
 * replace the stored callback.
 */
#include "peers/workbench/Instrument.h"

#include "common/Conversions.h"
#include "peers/workbench/Units.h"
#include "platform/Clock.h"
#include "platform/Format.h"

#include <bit>
#include <utility>

namespace {

Text Field(const XmlNode& entry, std::u16string_view attribute)
{
    return entry.AttributeValue(attribute).value_or(u"");
}

// Takes the highest byte first: 41 20 00 00 becomes 0x41200000, which is 10.0. Throws if fewer
// than four bytes follow `offset`.
float FloatAt(const std::vector<std::uint8_t>& bytes, std::size_t offset)
{
    std::uint32_t bits = 0;
    for (std::size_t i = offset; i < offset + 4; ++i)
        bits = bits << 8 | bytes.at(i);
    return std::bit_cast<float>(bits);
}

// Keep these three formats aligned with each other, and each row shorter than 80 characters.
constexpr std::u16string_view c_placeColumns = u"%2s  %-8s  %-6s  %-17s";
constexpr std::u16string_view c_headingColumns = u"  %8s %-5s %8s  %s";
// The current and its " mA" take 5 + 3 = 8 columns, like the heading above them. With the 39
// columns of the place, a row has 74.
constexpr std::u16string_view c_readingColumns = u"  %8.2f %-5s %5.2f mA  %02d:%02d:%02d";

} // namespace

std::string Instrument::GetTableHeading()
{
    return ToUtf8(Format(c_placeColumns, u"Ch", u"Tag", u"Maker", u"Device type") +
                  Format(c_headingColumns, u"Value", u"", u"Current", u"Time"));
}

Instrument::Instrument(const XmlNode& entry, std::shared_ptr<CallLog> log)
    : m_channelId(Format(u"Channel_%03u", CConversions::to_uint(Field(entry, u"Channel")))),
      m_deviceColumns(ToUtf8(Format(c_placeColumns, Field(entry, u"Channel"), Field(entry, u"TAG"),
                                    Field(entry, u"Manufacturer"), Field(entry, u"DeviceType")))),
      m_tag(ToUtf8(Field(entry, u"TAG"))),
      m_dtm(MakeObject<ChildDtm>(std::move(log), m_channelId))
{
    // The listener keeps `this`, so an instrument must not move in memory. Project therefore holds
    // each one by pointer.
    m_dtm->SetCallListener([this](const PeerCall& call) { HandleCall(call); });
}

std::string Instrument::GetTableRow() const { return m_deviceColumns + m_measurementColumns; }

void Instrument::ReadValue(std::function<void()> done)
{
    m_onDone = std::move(done);
    if (!m_dtm->ConnectionReference().empty()) return SendReadCommand();
    if (!m_dtm->Connect(u"connect")) Fail("not connected");
}

void Instrument::SendReadCommand()
{
    constexpr std::uint8_t c_readPrimaryVariable = 3;
    if (!m_dtm->SendCommand(u"read", c_readPrimaryVariable)) Fail("not connected");
}

void Instrument::Disconnect(std::function<void()> done)
{
    m_onDone = std::move(done);
    // Without a connection, or if the DTM refuses, no response will come, so finish now. Otherwise
    // OnDisconnectResponse finishes the request through Fail.
    if (m_dtm->ConnectionReference().empty() || !m_dtm->Disconnect(u"disconnect")) FinishRequest({});
}

void Instrument::HandleCall(const PeerCall& call)
{
    if (call.method == u"OnConnectResponse2")
        m_dtm->ConnectionReference().empty() ? Fail("not connected") : SendReadCommand();
    else if (call.method == u"OnTransactionResponse")
        ReadResponse(call.arguments.at(1));
    else if (call.method == u"OnDisconnectResponse" || call.method == u"OnAbort")
        Fail("no response");
}

// The response contains the loop current (4 bytes), the unit (1 byte) and the value (4 bytes).
void Instrument::ReadResponse(std::u16string_view response)
{
    const XmlNode data = LoadXml(response).document.SelectOne(u"//@byteArray");
    if (!data) return Fail("no response");
    const std::vector<std::uint8_t> bytes = CConversions::to_byte_array(data.InnerText(), true);
    if (bytes.size() < 9) return Fail("no value");
    const Clock::LocalTime now = Clock::GetLocalTime();
    Text reading = Format(c_readingColumns, FloatAt(bytes, 5), FromUtf8(UnitName(bytes[4])), FloatAt(bytes, 0),
                          now.hour, now.minute, now.second);
    m_displayText = ToUtf8(Format(u"%.2f %s", FloatAt(bytes, 5), FromUtf8(UnitName(bytes[4]))));
    m_hasValue = true;
    FinishRequest(ToUtf8(reading));
}

void Instrument::Fail(const std::string& reason)
{
    m_displayText = reason;
    m_hasValue = false;
    FinishRequest("  " + reason);
}

// Has no effect if no request is pending, for example when the connection is aborted between two requests.
void Instrument::FinishRequest(std::string measurementColumns)
{
    // Empty m_onDone before the call, so that `done` can start the next request without its
    // callback being erased.
    const std::function<void()> done = std::exchange(m_onDone, nullptr);
    if (!done) return;
    m_measurementColumns = std::move(measurementColumns);
    done();
}
