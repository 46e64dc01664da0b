#include "core/MuxKX20Communication.h"

#include "common/BinaryData.h"
#include "common/HartProtocol.h"
#include "common/PackedASCII.h"
#include "core/ChannelNames.h"
#include "core/DeviceTypeInterface.h"
#include "core/MuxLog.h"
#include "framework/IDTMStatus.h"
#include "framework/base/BaseException.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/XMLLoader.h"
#include "framework/communication/HARTStatus.h"
#include "framework/communication/HartAccessSynchron.h"
#include "framework/frame/IDTMNotification.h"
#include "platform/Format.h"

#include <algorithm>
#include <utility>

using std::chrono::milliseconds;

void CMuxKX20Communication::Initialize(Dependencies dependencies, const std::filesystem::path& hartDatabase,
                                       const std::filesystem::path& allowedMultiplexers,
                                       std::span<const std::uint8_t> scrambleKey)
{
    m_dependencies = std::make_unique<Dependencies>(std::move(dependencies));
    m_shutdownStarted.Clear();
    m_muxCheckResult = MuxCheckResult::NotChecked;
    m_hartDatabase = {};
    try {
        if (!hartDatabase.empty()) m_hartDatabase = GetXMLLoader().LoadFromFile(hartDatabase, false);
    } catch (...) {
        LogException(m_dependencies->status.GetTag());
    }
    if (!allowedMultiplexers.empty()) m_allowedMultiplexers.LoadAllowedDevices(allowedMultiplexers, scrambleKey);
}

void CMuxKX20Communication::SignalError(std::u16string_view textKey) const
{
    if (!IsShuttingDown()) m_dependencies->notification.SignalError(GetLanguageText(textKey));
}

bool CMuxKX20Communication::SendWithRetries(const char16_t* here, IHartAccess& target, std::uint8_t command,
                                            Text& response, std::u16string_view request, milliseconds retryWait)
{
    constexpr int c_attempts = 50;
    for (int attempt = 1;; ++attempt) {
        HARTStatus status;
        response = target.DataExchange(command, status, request);
        if (status.isCommandResponse && status.responseCode == HartResponse::Success) {
            LogMux(here, Format(u"Cmd %u ok. response: %s", command, response));
            return true;
        }
        const bool isBusy = status.isCommandResponse && HartResponse::RequiresRetry(status.responseCode);
        if (!isBusy) {
            LogMux(here, Format(u"Cmd %u failed: other response code: %u", command, status.responseCode));
            return false;
        }
        LogMux(here, Format(u"Cmd %u error. response code: %u", command, status.responseCode));
        if (IsShuttingDown()) return false;
        if (attempt == c_attempts) {
            LogMux(here, Format(u"Cmd %u failed: retry limit reached.", command));
            return false;
        }
        LogMux(here, Format(u"Retry cmd %u. Retry counter: %d", command, attempt));
        Pause(retryWait);
    }
}

bool CMuxKX20Communication::SendCommand(std::uint8_t command, Text& response, std::u16string_view request,
                                        milliseconds retryWait)
{
    constexpr auto here = u"CMuxKX20Communication::SendCommand";
    response.clear();
    LogMux(here, Format(u"Sending cmd %u, request: %s", command, request));
    return SendWithRetries(here, m_dependencies->multiplexer, command, response, request, retryWait);
}

bool CMuxKX20Communication::SendHARTDeviceCommand(DeviceInfo& device, std::uint8_t command, Text& response,
                                                  std::u16string_view request, milliseconds retryWait)
{
    constexpr auto here = u"CMuxKX20Communication::SendHARTDeviceCommand";
    EnsureConnected(device);
    LogMux(here, Format(u"Sending cmd %u ... ", command));
    Text received;
    if (!SendWithRetries(here, device.GetHartAccess(), command, received, request, retryWait)) return false;
    response = std::move(received);
    return true;
}

void CMuxKX20Communication::EnsureSynchronConnected()
{
    constexpr auto here = u"CMuxKX20Communication::EnsureSynchronConnected";
    CHartAccessSynchron& multiplexer = m_dependencies->multiplexer;
    if (!multiplexer.IsConnected()) {
        if (IsShuttingDown()) throw CBaseException(here, BaseErrorCode::NotConnected);
        multiplexer.Connect(m_dependencies->status.GetTag(), m_dependencies->getPollingAddress(), u"");
        if (!multiplexer.IsConnected()) throw CBaseException(here, BaseErrorCode::NotConnected);
    }
    // A new connection may lead to a different multiplexer, so the last identity check is no longer valid.
    const std::uint32_t connection = multiplexer.GetConnectCount();
    if (std::exchange(m_connectCountAtLastCheck, connection) == connection) return;
    m_muxCheckResult = MuxCheckResult::NotChecked;
    if (!GetDeviceInfos().empty()) CheckMultiplexerIdentity();
}

// Reads the multiplexer's identity and checks whether its model is on the list of allowed multiplexers.
void CMuxKX20Communication::CheckMultiplexerIdentity()
{
    if (m_muxCheckResult != MuxCheckResult::NotChecked) return;
    Text response;
    if (!SendCommand(HartCommand::ReadIdentity, response, u"", milliseconds(500))) return;
    CBinaryData identity;
    identity.FromHexString(response, false);
    if (identity.GetSize() < 12) return;
    const HartLongAddress address{identity[1], identity[2], {identity[9], identity[10], identity[11]}};
    if (m_multiplexerAddress != address) {
        // A different address means a different multiplexer, so the old instrument list is no longer valid.
        ClearDeviceMap();
        ClearResetFlag();
        m_multiplexerAddress = address;
    }
    const bool isAllowed = m_allowedMultiplexers.IsAllowed(
        {address.manufacturerId, address.deviceTypeId, m_dependencies->muxType.GetModelCode()});
    m_muxCheckResult = isAllowed ? MuxCheckResult::Allowed : MuxCheckResult::NotAllowed;
}

void CMuxKX20Communication::EnsureConnected(DeviceInfo& device)
{
    if (!IsShuttingDown()) device.EnsureConnected(m_dependencies->status, m_dependencies->interfaceAccess);
    if (!IsShuttingDown()) return;
    // The shutdown may have missed this connection while it was being opened, so close it here.
    device.CloseConnection(milliseconds(0));
    throw CBaseException(u"CMuxKX20Communication::EnsureConnected", BaseErrorCode::NotConnected);
}

// If `sendCommand` throws, reconnects and tries again, because the multiplexer may have been replaced by another one.
bool CMuxKX20Communication::TryWithReconnect(const std::function<bool()>& sendCommand)
try {
    EnsureSynchronConnected();
    try {
        return sendCommand();
    } catch (const CBaseException& error) {
        // Reconnecting will not help if the parent DTM rejected the request.
        const bool isRejected = error.GetErrorCode() == BaseErrorCode::RequestDenied;
        if (isRejected || IsShuttingDown()) throw;
    }
    // The parent DTM may have closed the old connection already. If not, close it now.
    if (m_dependencies->multiplexer.IsConnected()) m_dependencies->multiplexer.Abort();
    return IsAllowedMuxConnected() && sendCommand();
} catch (...) {
    LogException(m_dependencies->status.GetTag());
    return false;
}

bool CMuxKX20Communication::EnsureAMSMode()
{
    return TryWithReconnect([this] { return SendAMSModeCommand(); });
}

bool CMuxKX20Communication::SendAMSModeCommand()
{
    constexpr auto here = u"CMuxKX20Communication::EnsureAMSMode";
    LogMux(here, u"Send cmd 247 to put device in AMS mode.");
    Text response;
    if (SendCommand(HartCommand::WriteMuxMode, response, u"01", milliseconds(500))) return true;
    LogMux(here, u"Cmd 247 failed.");
    return false;
}

bool CMuxKX20Communication::WaitForRestart(const IsCancelled& isCancelled,
                                           const std::function<void(int percent)>& reportProgress)
{
    constexpr auto here = u"CMuxKX20Communication::AwaitRestart";
    constexpr std::chrono::minutes c_responseTimeout{1};
    const auto mustEnd = [&] { return isCancelled() || IsShuttingDown(); };
    m_isRestarting = true;
    // Wait 5 seconds, because the multiplexer may still respond before it restarts.
    for (int halfSeconds = 0; halfSeconds < 10 && !mustEnd(); ++halfSeconds)
        Pause(milliseconds(500));

    const int limit = static_cast<int>(m_dependencies->muxType.GetResetPollLimit());
    milliseconds lastResponse = Clock::GetMonotonicTime();
    for (int attempt = 1; !mustEnd(); ++attempt) {
        const std::optional<bool> hasRestarted = HasFinishedRestart();
        if (hasRestarted) lastResponse = Clock::GetMonotonicTime();
        const bool isDone = hasRestarted.value_or(false);
        if (isDone || attempt >= limit || Clock::GetMonotonicTime() - lastResponse >= c_responseTimeout) {
            LogMux(here, isDone ? u"Resetting device done." : u"Cmd 48 failed: too many retries.");
            m_isRestarting = false;
            if (!isDone) ClearResetFlag();
            return isDone;
        }
        reportProgress(attempt * 10 / limit);
        Pause(milliseconds(1000));
    }
    return false;
}

std::optional<bool> CMuxKX20Communication::HasFinishedRestart()
try {
    EnsureSynchronConnected();
    HARTStatus status;
    CBinaryData data;
    data.FromHexString(SendCommandAndLog(u"CMuxKX20Communication::HasRestarted", m_dependencies->multiplexer,
                                         HartCommand::ReadAdditionalStatus, status),
                       false);
    const bool hasResponded = status.isCommandResponse && status.responseCode == HartResponse::Success;
    return hasResponded && data.GetSize() > 1 && !(data[0] & 0x80);
} catch (const CBaseException&) {
    // Errors are normal during a restart: the multiplexer may not respond, or the parent DTM may close the connection.
    return std::nullopt;
}

bool CMuxKX20Communication::IsAllowedMuxConnected()
{
    if (!m_dependencies) return false;
    m_muxCheckResult = MuxCheckResult::NotChecked;
    try {
        EnsureSynchronConnected();
        CheckMultiplexerIdentity();
    } catch (...) { // Keep the connection open, because the multiplexer may be restarting.
        LogException(m_dependencies->status.GetTag());
    }
    return m_muxCheckResult == MuxCheckResult::Allowed;
}

bool CMuxKX20Communication::IsAllowedMuxConnectedCached()
{
    if (!m_dependencies) return false;
    if (m_muxCheckResult != MuxCheckResult::NotChecked) return m_muxCheckResult == MuxCheckResult::Allowed;
    return TryWithReconnect([this] {
        CheckMultiplexerIdentity();
        return m_muxCheckResult == MuxCheckResult::Allowed;
    });
}

void CMuxKX20Communication::ReadModuleConfiguration()
{
    m_dependencies->muxType.ReadConfiguration(m_dependencies->multiplexer);
}

void CMuxKX20Communication::ReportNonExsitedChannels()
{
    for (const InstrumentIdentity& device : GetInstrumentIdentities()) {
        if (m_dependencies->muxType.IsChannelAvailable(device.loop)) continue;
        ReportMissingChannel(u"CMuxKX20Communication::ReportNonExsitedChannels", GetChannelName(device.loop + 1u),
                             m_dependencies->notification, m_dependencies->status.GetTag());
    }
}

bool CMuxKX20Communication::HasLoop(std::int32_t loop) const
{
    return loop >= 0 && m_dependencies && loop < m_dependencies->muxType.GetChannelCount();
}

std::vector<std::shared_ptr<DeviceInfo>> CMuxKX20Communication::GetDeviceInfos(std::int32_t loop) const
{
    const std::scoped_lock lock(m_mutex);
    Devices devices;
    for (const auto& [number, device] : m_devices)
        if (!HasLoop(loop) || number == loop) devices.push_back(device);
    return devices;
}

std::vector<InstrumentIdentity> CMuxKX20Communication::GetInstrumentIdentities() const
{
    const std::scoped_lock lock(m_mutex);
    std::vector<InstrumentIdentity> identities;
    for (const auto& [number, device] : m_devices)
        identities.push_back(*device);
    return identities;
}

// Spends up to 3 seconds closing the connections properly, then aborts any that are still open.
void CMuxKX20Communication::CloseConnections(const Devices& devices) noexcept
{
    milliseconds left = DeviceInfo::c_disconnectTimeout;
    const milliseconds end = Clock::GetMonotonicTime() + left;
    for (const std::shared_ptr<DeviceInfo>& device : devices) {
        const bool hasResponded = device->CloseConnection(left);
        left = hasResponded ? std::clamp(end - Clock::GetMonotonicTime(), milliseconds(0), left) : milliseconds(0);
    }
}

void CMuxKX20Communication::CloseConnections() noexcept { CloseConnections(GetDeviceInfos()); }

void CMuxKX20Communication::AbortConnections() noexcept
{
    Devices devices = GetDeviceInfos();
    {
        const std::scoped_lock lock(m_mutex);
        if (m_deviceBeingIdentified) devices.push_back(m_deviceBeingIdentified);
    }
    for (const std::shared_ptr<DeviceInfo>& device : devices)
        device->CloseConnection(milliseconds(0));
}

// Closes the connections first, and then clears m_devices. Closing can take seconds, and if another thread calls
// AbortConnections() in the meantime, that function needs m_devices to find the connections.
void CMuxKX20Communication::ClearDeviceMap() noexcept
{
    const Devices devices = GetDeviceInfos();
    CloseConnections(devices);
    const std::scoped_lock lock(m_mutex);
    m_devices.clear();
}

void CMuxKX20Communication::RemoveLoop(std::int32_t loop)
{
    if (!HasLoop(loop)) return;
    const Devices devices = GetDeviceInfos(loop);
    CloseConnections(devices);
    const std::scoped_lock lock(m_mutex);
    m_devices.erase(static_cast<std::uint8_t>(loop));
}

bool CMuxKX20Communication::GetMoreDeviceInfo(DeviceInfo& device)
{
    constexpr auto here = u"CMuxKX20Communication::GetMoreDeviceInfo";
    // Sends a command to the instrument, passes the response to `read`, and logs the result. Returns false on failure.
    const auto sendAndRead = [&](std::uint8_t command, const std::function<void(CBinaryData&)>& read) {
        try {
            LogMux(here, Format(u"Sending Cmd %u ...", command));
            Text response;
            if (!SendHARTDeviceCommand(device, command, response, u"", milliseconds(1000))) {
                LogMux(here, Format(u"Cmd %u failed.", command));
                return false;
            }
            LogMux(here, Format(u"Cmd %u ok. Response: %s", command, response));
            CBinaryData data;
            data.FromHexString(response, false);
            read(data);
            return true;
        } catch (...) {
            LogMux(here, Format(u"Exception occurred during running Cmd %u.", command));
            return false;
        }
    };

    InstrumentIdentity identity = device;
    const bool hasResponded = sendAndRead(HartCommand::ReadIdentity,
                                          [&](CBinaryData& data) {
                                              identity.pollingAddress = 0;
                                              identity.universalCommandRevision = data[4];
                                              identity.deviceRevision = data[5];
                                              identity.softwareRevision = data[6];
                                              identity.hardwareRevision = Format(u"%d.%d", data[7] >> 3, data[7] & 7);
                                              identity.deviceFlags = data[8];
                                              identity.deviceId =
                                                  static_cast<std::uint32_t>(data[9] << 16 | data[10] << 8 | data[11]);
                                          }) &&
                              sendAndRead(HartCommand::ReadTagDescriptorDate, [&](CBinaryData& data) {
                                  std::array<std::uint8_t, 6> packed{}; // Missing bytes are treated as 0.
                                  std::copy_n(data.GetData(), std::min(data.GetSize(), packed.size()), packed.begin());
                                  identity.tag = DecodeFromPackedASCII(packed);
                              });
    if (hasResponded) static_cast<InstrumentIdentity&>(device) = std::move(identity);
    return hasResponded;
}

void CMuxKX20Communication::GetNamesFromHartDB(InstrumentIdentity& device) const
{
    if (!m_hartDatabase) return;
    const auto name = [&](std::u16string_view path, const Text& id) {
        const XmlNode found = m_hartDatabase.SelectOne(path, {id});
        return found ? found.AttributeValue(u"name").value_or(Text()) : Text();
    };
    device.deviceTypeName = name(u"//DeviceType[@id={}]", Format(u"%03x", device.address.deviceTypeId));
    device.manufacturerName = name(u"//Manufacturer[@id={}]", Format(u"%02x", device.address.manufacturerId));
}
