/*
 * Finds the instruments behind the multiplexer and rebuilds the list that CMuxKX20Communication
 * keeps by loop. A scan first gets the multiplexer ready, then asks for the number of instruments,
 * their long addresses, and the loop of each address. The addresses wait in
 * m_devicesWithUnknownLoop until their loop is known, and identified instruments move on to
 * m_devices. The order matters, because each request is built from earlier answers. A step that
 * fails or is cancelled throws, and Run turns the exception into a notification.
 */
#include "core/MuxScan.h"

#include "common/BinaryData.h"
#include "common/Conversions.h"
#include "common/HartProtocol.h"
#include "core/DeviceTypeInterface.h"
#include "core/MuxLog.h"
#include "framework/IDTMStatus.h"
#include "framework/base/BaseException.h"
#include "framework/base/LanguageSupport.h"
#include "platform/Format.h"

#include <algorithm>

using std::chrono::milliseconds;

namespace {

// The default argument is evaluated where LogScan is called, so the log shows the place of the
// caller.
void LogScan(std::u16string_view message, std::u16string_view detail = {},
             std::source_location place = std::source_location::current())
{
    LogMux({u"CMuxKX20Communication::RebuildInstrumentList", place}, message, detail);
}

// Takes the place as a parameter and passes it on, so that the log entry and the exception both
// name the line that gave up.
[[noreturn]] void LogAndThrow(std::u16string_view message, std::source_location place = std::source_location::current())
{
    LogScan(message, {}, place);
    throw CBaseException({u"CMuxKX20Communication::RebuildInstrumentList", place}, BaseErrorCode::Unknown);
}

Text ToHex(const std::vector<std::uint8_t>& bytes) { return CConversions::to_hex_string(bytes.data(), bytes.size()); }

// Big-endian order makes ReadWord take the first byte as the high one: the bytes 01 2C read as
// 300.
CBinaryData FromHex(const Text& text)
{
    CBinaryData data;
    data.SetByteOrder(ByteOrder::BigEndian);
    data.FromHexString(text, false);
    return data;
}

// Does not check the size. The caller must make sure that five bytes are available from `offset`.
HartLongAddress ReadAddress(const CBinaryData& data, std::size_t offset)
{
    return {data[offset], data[offset + 1], {data[offset + 2], data[offset + 3], data[offset + 4]}};
}

} // namespace

void CMuxKX20Communication::UpdateInstrumentList(const IsCancelled& isCancelled, std::int32_t loop,
                                                 IProgressCallback* callback, bool forceReset)
{
    // Run catches the exceptions of a scan, so the two steps below also follow a scan that failed
    // or was cancelled.
    RebuildInstrumentList(isCancelled, loop, callback, forceReset);
    ReadModuleConfiguration();
    ReportNonExsitedChannels();
}

void CMuxKX20Communication::RebuildInstrumentList(const IsCancelled& isCancelled, std::int32_t loop,
                                                  IProgressCallback* callback, bool forceReset)
{
    Scan(*this, isCancelled, loop, callback).Run(forceReset);
}

// RunSteps reports success itself, so the code after the handlers is reached only when it threw.
// An exception that leaves this function ends the program because of noexcept.
void CMuxKX20Communication::Scan::Run(bool forceReset) noexcept
{
    try {
        return RunSteps(forceReset);
    } catch (const CancelledException&) {
        LogScan(u"Cancelled.");
    } catch (...) {
        LogScan(u"Exception caught during scanning.");
        LogException(m_communication.m_dependencies->status.GetTag());
    }
    // The scan has failed or was cancelled, so the instrument list may be incomplete. Clear the list before notifying
    // m_callback, which may read the list.
    if (IsFullScan()) m_communication.ClearDeviceMap();
    // The state decides here, not the type of the exception. A command that fails after the user
    // has cancelled, or during a shutdown, is therefore reported as cancelled.
    if (MustStop())
        NotifyCancelled();
    else
        NotifyResult(false, u"scan_failed");
}

void CMuxKX20Communication::Scan::RunSteps(bool forceReset)
{
    // A cancelled scan or device method may have started a restart that is not complete yet.
    if (m_communication.IsRestarting()) WaitForRestart();
    PrepareMultiplexer();
    // The flag belongs to the communication object and outlasts this scan, so later scans skip the
    // restart unless `forceReset` is set.
    if (!m_communication.m_isResetDone || forceReset) RestartMultiplexer();
    // A different multiplexer may have been connected during the restart, so check again.
    if (!m_communication.IsAllowedMuxConnectedCached()) LogAndThrow(u"The mux is not listed in the allowed list.");

    m_expectedInstrumentCount = ReadInstrumentCount();
    // No instruments is a valid result and counts as success. The check also keeps zero out of the
    // progress calculations, which divide by this count.
    if (m_expectedInstrumentCount > 0) {
        // Progress from 10 to 20 covers the addresses, and progress from 20 to 100 covers the
        // loops.
        NotifyProgress(10);
        ThrowIfCancelled();
        ReadInstrumentAddresses();
        ThrowIfCancelled();
        NotifyProgress(20);
        LogScan(Format(u"After cmd 130. Receive instruments: %u", m_devicesWithUnknownLoop.size()));
        ReadInstrumentLoops();
        if (IsFullScan())
            LogScan(Format(u"Finally, found instruments: %u Expected: %d", m_communication.GetDeviceInfos().size(),
                           m_expectedInstrumentCount));
    }
    NotifyResult(true, u"scan_succeeded");
}

void CMuxKX20Communication::Scan::PrepareMultiplexer()
{
    m_communication.EnsureSynchronConnected();
    if (!m_communication.IsAllowedMuxConnectedCached()) {
        m_communication.ClearDeviceMap();
        NotifyResult(false, u"mux_not_supported");
        LogAndThrow(u"The mux is not listed in the allowed list.");
    }
    // Old entries must go first, because the scan only adds or replaces instruments, so one that
    // was unplugged would stay in the list. A scan of one loop keeps the entries of the other
    // loops.
    if (IsFullScan())
        m_communication.ClearDeviceMap();
    else
        m_communication.RemoveLoop(m_loopToScan);

    NotifyProgress(0);
    if (m_communication.EnsureAMSMode()) return;
    NotifyResult(false, u"scan_failed");
    LogAndThrow(u"Cmd 247 failed.");
}

void CMuxKX20Communication::Scan::RestartMultiplexer()
{
    LogScan(u"Send cmd 42 to reset device.");
    Text response;
    if (!m_communication.SendCommand(HartCommand::ResetDevice, response, u"", milliseconds(500))) {
        NotifyResult(false, u"scan_failed");
        LogAndThrow(u"Cmd 42 failed.");
    }
    // From here on, the multiplexer restarts even if the user cancels the wait, so set this flag before waiting.
    m_communication.m_isResetDone = true;
    WaitForRestart();
    // PrepareMultiplexer ensured AMS mode before the restart, so it is ensured once more before
    // the scan goes on.
    if (!m_communication.EnsureAMSMode()) LogAndThrow(u"Cmd 247 failed.");
}

void CMuxKX20Communication::Scan::WaitForRestart()
{
    LogScan(u"Resetting device ... Trying sending cmd 48 ... ");
    if (m_communication.WaitForRestart(m_isCancelled, [this](int percent) { NotifyProgress(percent); })) return;
    // The wait also ends without success when the user cancels. Check that first, so that a
    // cancellation is not logged as a failed reset.
    ThrowIfCancelled();
    LogAndThrow(u"Resetting device failed.");
}

int CMuxKX20Communication::Scan::ReadInstrumentCount()
{
    // The count is in bytes 8 and 9 of the response: 00 1E means 30 instruments.
    const int count = FromHex(Send(HartCommand::ReadMuxConfiguration, u"", milliseconds(500))).ReadWord(8);
    LogScan(Format(u"Found instruments: %d", count));
    return count;
}

void CMuxKX20Communication::Scan::ReadInstrumentAddresses()
{
    // Stop after 50 empty responses in a row, because an instrument may have been unplugged after the instruments were
    // counted.
    constexpr int c_maximumEmptyResponses = 50;
    int emptyResponses = 0;
    while (static_cast<int>(m_devicesWithUnknownLoop.size()) < m_expectedInstrumentCount) {
        const std::size_t received = m_devicesWithUnknownLoop.size();
        // The request holds the number of addresses received so far, high byte first, so the
        // multiplexer continues from there. After 300 addresses, it is 01 2C.
        const CBinaryData response = FromHex(Send(
            HartCommand::ReadInstrumentList,
            ToHex({static_cast<std::uint8_t>(received >> 8), static_cast<std::uint8_t>(received)}), milliseconds(500)));
        // The addresses start after two leading bytes, and an incomplete one at the end is
        // ignored. A response of 12 bytes gives two addresses, at offsets 2 and 7.
        for (std::size_t offset = 2; offset + 5 <= response.GetSize(); offset += 5) {
            InstrumentIdentity identity{.address = ReadAddress(response, offset)};
            m_communication.GetNamesFromHartDB(identity);
            m_devicesWithUnknownLoop.push_back(std::make_shared<DeviceInfo>(std::move(identity)));
        }
        // Any response with at least one address starts the count of empty responses again.
        emptyResponses = m_devicesWithUnknownLoop.size() == received ? emptyResponses + 1 : 0;
        if (emptyResponses == c_maximumEmptyResponses) LogAndThrow(u"Cmd 130 failed.");
        NotifyProgress(10 + static_cast<int>(m_devicesWithUnknownLoop.size()) * 10 / m_expectedInstrumentCount);
        ThrowIfCancelled();
    }
}

void CMuxKX20Communication::Scan::ReadInstrumentLoops()
{
    constexpr std::size_t c_instrumentsPerRequest = 22; // The most that fit into one request.
    constexpr std::size_t c_groupSize = 6;
    // Work on a copy, because AddInstrumentsFromResponse removes entries from
    // m_devicesWithUnknownLoop while this loop runs. With 50 instruments, the requests cover 22,
    // 22 and 6 of them.
    const Devices devices = m_devicesWithUnknownLoop;
    for (std::size_t first = 0; first < devices.size(); first += c_instrumentsPerRequest) {
        const std::size_t end = std::min(first + c_instrumentsPerRequest, devices.size());
        std::vector<std::uint8_t> request;
        for (std::size_t i = first; i < end; ++i) {
            const HartLongAddress& address = devices[i]->address;
            // Each instrument has a 6-byte entry in the request: its 5-byte address, and the number of bytes that
            // follow this entry.
            request.insert(request.end(),
                           {address.manufacturerId, address.deviceTypeId, address.deviceId[0], address.deviceId[1],
                            address.deviceId[2], static_cast<std::uint8_t>((end - 1 - i) * c_groupSize)});
        }
        ThrowIfCancelled();
        AddInstrumentsFromResponse(
            FromHex(Send(HartCommand::ReadInstrumentStaticData, ToHex(request), milliseconds(500))));
    }
}

// For each instrument that was found, the response contains 11 bytes:
//
//     5 bytes    long address
//     1 byte     5, the number of bytes that follow
//     5 bytes    unused, loop, polling address, unused, number of preambles
//
// For each instrument that was removed, the response contains 7 bytes:
//
//     5 bytes    long address
//     1 byte     1, the number of bytes that follow
//     1 byte     unused
void CMuxKX20Communication::Scan::AddInstrumentsFromResponse(const CBinaryData& response)
{
    constexpr std::uint8_t c_found = 5;
    // Seven bytes is the shorter of the two entry sizes, so the address and the length byte can be
    // read without another check.
    for (std::size_t offset = 0; offset + 7 <= response.GetSize();) {
        const HartLongAddress address = ReadAddress(response, offset);
        // An entry marked as found but cut off by the end of the response counts as not found,
        // because its loop and preamble bytes may be missing.
        const bool isFound = response[offset + 5] == c_found && offset + 11 <= response.GetSize();

        const auto place = std::ranges::find_if(m_devicesWithUnknownLoop,
                                                [&](const auto& device) { return device->address == address; });
        std::shared_ptr<DeviceInfo> device;
        // The address leaves the waiting list whatever the entry says, even if the instrument was
        // removed or is on another loop. An address that is not waiting leaves `device` null and
        // is skipped below.
        if (place != m_devicesWithUnknownLoop.end()) {
            device = std::move(*place);
            m_devicesWithUnknownLoop.erase(place);
        }
        if (isFound && (IsFullScan() || response[offset + 7] == m_loopToScan)) {
            ThrowIfCancelled();
            if (device) {
                device->loop = response[offset + 7];
                device->pollingAddress = response[offset + 8];
                device->preambleCount = response[offset + 10];
                AddInstrument(device);
            }
        }
        const int found = static_cast<int>(m_communication.GetDeviceInfos().size());
        // With 30 expected and 15 in the list, a full scan shows 20 + 15 * 80 / 30 = 60. In a scan
        // of one loop, the list also holds instruments of other loops, so this ratio would mean
        // nothing.
        NotifyProgress(IsFullScan() ? std::min(20 + found * 80 / m_expectedInstrumentCount, 100) : 100);
        offset += response[offset + 5] == c_found ? 11 : 7;
    }
}

void CMuxKX20Communication::Scan::SetDeviceBeingIdentified(std::shared_ptr<DeviceInfo> device)
{
    const std::scoped_lock lock(m_communication.m_mutex);
    // The swap leaves the previous device in the parameter, which is destroyed after the lock, so
    // its destructor does not run under the mutex.
    std::swap(m_communication.m_deviceBeingIdentified, device);
}

void CMuxKX20Communication::Scan::AddInstrument(const std::shared_ptr<DeviceInfo>& device)
{
    const Text message = Format(u"Getting more device information on loop %u ", device->loop);
    LogScan(message + u"...");
    // Other threads can reach the device through this member while it is identified, as it is not
    // in m_devices yet. It is cleared on success and on failure.
    SetDeviceBeingIdentified(device);
    const bool isIdentified = m_communication.GetMoreDeviceInfo(*device);
    if (!isIdentified) device->CloseConnection();
    SetDeviceBeingIdentified(nullptr);
    if (!isIdentified) {
        LogScan(message + u"failed.");
        return;
    }
    LogScan(message + u"ok.");

    // Declare `old` before the lock, so that its slow destructor runs after the mutex is unlocked.
    std::shared_ptr<DeviceInfo> old = device;
    const std::scoped_lock lock(m_communication.m_mutex);
    // The loop is the key, so a newly identified instrument replaces the one that was stored for
    // the same loop.
    std::swap(m_communication.m_devices[device->loop], old);
}

// Throws if the command fails, so callers can use the response without checking for success.
Text CMuxKX20Communication::Scan::Send(std::uint8_t command, std::u16string_view request, milliseconds retryWait)
{
    LogScan(Format(u"Sending cmd %u ... ", command), u"Request: " + Text(request));
    Text response;
    if (!m_communication.SendCommand(command, response, request, retryWait))
        LogAndThrow(Format(u"Cmd %u failed.", command));
    LogScan(Format(u"Cmd %u ok. Response: %s", command, response));
    return response;
}

void CMuxKX20Communication::Scan::ThrowIfCancelled() const
{
    if (MustStop()) throw CancelledException();
}

void CMuxKX20Communication::Scan::NotifyProgress(int percent) const
{
    if (m_callback) m_callback->ReportProgress(GetLanguageText(u"scan_in_progress"), std::min(percent, 100));
}

void CMuxKX20Communication::Scan::NotifyCancelled() const
{
    if (m_callback) m_callback->ReportCancelled(GetLanguageText(u"scan_cancelled"));
}

void CMuxKX20Communication::Scan::NotifyResult(bool hasSucceeded, std::u16string_view textKey) const
{
    if (m_callback) m_callback->ReportFinished(GetLanguageText(textKey), hasSucceeded);
    // Failures are also signalled through the communication object, so they are reported even
    // without a callback.
    if (!hasSucceeded) m_communication.SignalError(textKey);
}
