/*
 * Connects a child DTM to the instrument on one loop of the multiplexer. Initialize() takes the
 * short address from the request, and DoExecute() then prepares the multiplexer, lets
 * ConnectInstrument() find and connect the instrument, and sends the response with Finish(). The
 * loop number and the instrument address are stored as properties of the connection.
 * FindConnectedInstrument() compares that address with the instrument now known on the loop, which
 * is how later jobs notice that it was removed or replaced.
 */
#include "DtmJobs/HARTConnectJob.h"

#include "core/MuxKX20Communication.h"
#include "framework/channels/IConnection.h"
#include "platform/Format.h"
#include "platform/Numbers.h"

// Each part is padded to two hex digits, so that equal addresses give equal texts. The parts 0x11,
// 0x0A, 1, 2 and 3 become "110A010203".
static Text ToText(const HartLongAddress& address)
{
    const auto& [high, middle, low] = address.deviceId;
    return Format(u"%02X%02X%02X%02X%02X", address.manufacturerId, address.deviceTypeId, high, middle, low);
}

std::shared_ptr<DeviceInfo> FindConnectedInstrument(const CMuxKX20Communication& multiplexer, std::int32_t loop,
                                                    const IConnection& connection)
{
    // Only the first instrument of the loop is compared. The shared pointer keeps its data alive
    // for the caller even if the list is updated meanwhile.
    const auto found = multiplexer.GetDeviceInfos(loop);
    const bool isThere =
        !found.empty() && ToText(found.front()->address) == connection.GetProperty(c_instrumentAddressProperty);
    return isThere ? found.front() : nullptr;
}

void CHARTConnectJob::Initialize(std::u16string_view invokeId, std::u16string_view request,
                                 IFdtCommunicationEvents* callback, std::int32_t loop)
{
    CHartXMLExtractor reader;
    reader.LoadXML(request);
    m_shortAddress = reader.GetShortAddress();
    m_loop = loop;
    InitializeBase(invokeId, callback);
}

void CHARTConnectJob::DoExecute(SchemaVersion& parentVersion)
{
    parentVersion = c_fdtVersion121;
    if (!m_communication.IsAllowedMuxConnectedCached()) {
        m_communication.SignalError(u"mux_not_supported");
        throw CBaseException(u"CHARTConnectJob::DoExecute", BaseErrorCode::NotConnected);
    }
    m_communication.EnsureSynchronConnected();
    // A restart may have turned AMS mode off.
    m_communication.EnsureAMSMode();

    std::uint8_t preambleCount = 0;
    // A missing or unreachable instrument is answered with an error response, whereas an
    // unsupported multiplexer ends the job with an exception.
    if (!ConnectInstrument(preambleCount))
        return Finish(false, CHartXMLBuilder::BuildCommunicationError(FdtCommunicationError::NoConnection, u""));
    // The parent DTM may have closed the connection to the multiplexer during ConnectInstrument(), so reconnect.
    m_communication.EnsureSynchronConnected();
    // CHARTDisconnectJob compares this text to find connections that share an instrument.
    GetConnection().SetProperty(c_loopNumberProperty, NumberToText(m_loop));
    Finish(true, CHartXMLBuilder().BuildConnectResponse(u"", preambleCount, true,
                                                        GetConnection().GetCommunicationReference(), m_shortAddress));
}

bool CHARTConnectJob::ConnectInstrument(std::uint8_t& preambleCount)
{
    CMuxKX20Communication& multiplexer = m_communication;
    // DoExecute() may have reconnected to a different multiplexer, so check again whether this DTM supports it.
    if (!multiplexer.IsAllowedMuxConnectedCached()) return false;
    auto found = multiplexer.GetDeviceInfos(m_loop);
    if (found.empty()) {
        // This search runs only if no instrument is known on the loop yet. The callback that
        // returns false means it cannot be cancelled from here, and the null pointer means no
        // progress is reported.
        multiplexer.UpdateInstrumentList([] { return false; }, m_loop, nullptr, false);
        found = multiplexer.GetDeviceInfos(m_loop);
    }
    if (found.empty()) return false;

    // `found` shares ownership of the instrument, so it must stay in scope while this reference is
    // used.
    DeviceInfo& instrument = *found.front();
    preambleCount = instrument.preambleCount;
    GetConnection().SetProperty(c_instrumentAddressProperty, ToText(instrument.address));
    try {
        multiplexer.EnsureConnected(instrument);
        return true;
    } catch (...) {
        // The exception goes no further than the log. DoExecute() sees only false and answers with
        // NoConnection.
        LogException(GetDTMTag());
        return false;
    }
}
