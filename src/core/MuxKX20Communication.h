// Communicates with the multiplexer and the instruments behind it.
#pragma once

#include "core/AllowedMuxManager.h"
#include "core/DeviceInfo.h"
#include "platform/Clock.h"
#include "platform/Xml.h"

#include <atomic>
#include <chrono>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <vector>

class CDeviceTypeInterface;
class CHartAccessSynchron;
class IDTMNotification;
class IHartAccess;
class IProgressCallback;

// Not thread-safe, except where noted. Call the functions on the command worker thread, or while that thread is not
// running. Most functions block until the parent DTM responds. Never call these functions on the DTM's thread, because
// the parent DTM needs that thread to respond.
class CMuxKX20Communication
{
public:
    // The referenced objects must outlive the CMuxKX20Communication object.
    struct Dependencies
    {
        IDTMStatus& status;
        IDTMNotification& notification;
        const IFdtInterfaceAccess& interfaceAccess;
        CHartAccessSynchron& multiplexer;
        std::function<std::uint8_t()> getPollingAddress; // Called before each connect, in case the address has changed.
        CDeviceTypeInterface& muxType;
    };

    ~CMuxKX20Communication() { ClearDeviceMap(); }

    // Must be called each time the DTM is connected to a parent DTM. If the `allowedMultiplexers` path is empty, the
    // current list of allowed multiplexers is kept.
    void Initialize(Dependencies dependencies, const std::filesystem::path& hartDatabase,
                    const std::filesystem::path& allowedMultiplexers, std::span<const std::uint8_t> scrambleKey);

    // These functions are thread-safe. BeginShutdown() interrupts all scans, retries and calls to Pause(), and prevents
    // new connections until the next Initialize().
    void BeginShutdown() { m_shutdownStarted.Set(); }
    bool IsShuttingDown() const { return m_shutdownStarted.Wait(std::chrono::milliseconds(0)); }
    void Pause(std::chrono::milliseconds duration) const { Clock::WaitForStop(duration, m_shutdownStarted); }

    void SignalError(std::u16string_view textKey) const; // Ignores errors during a shutdown.

    // Sends `command` with the data in `request`, a string of hexadecimal digits. Returns false if the multiplexer
    // reports an error or stays busy. Throws CBaseException if the multiplexer does not respond.
    bool SendCommand(std::uint8_t command, Text& response, std::u16string_view request,
                     std::chrono::milliseconds retryWait);

    // Like SendCommand(), but sends the command to an instrument. Connects to the instrument first if necessary.
    bool SendHARTDeviceCommand(DeviceInfo& device, std::uint8_t command, Text& response, std::u16string_view request,
                               std::chrono::milliseconds retryWait);

    // EnsureSynchronConnected() and EnsureConnected() throw CBaseException on failure.
    void EnsureSynchronConnected(); // Connects to the multiplexer.
    void EnsureConnected(DeviceInfo& device);

    bool EnsureAMSMode(); // In AMS mode, the multiplexer forwards commands to the instruments.

    // A multiplexer is allowed if its model is on the list that was passed to Initialize().
    bool IsAllowedMuxConnected();
    bool IsAllowedMuxConnectedCached();
    bool HasFoundForbiddenMux() const { return m_muxCheckResult == MuxCheckResult::NotAllowed; }

    using IsCancelled = std::function<bool()>;

    // Waits until the multiplexer has restarted. Restarting turns AMS mode off, so call EnsureAMSMode() afterwards.
    // Returns false on failure or cancellation.
    bool WaitForRestart(
        const IsCancelled& isCancelled = [] { return false; },
        const std::function<void(int percent)>& reportProgress = [](int) {});

    // Makes the next command wait until the multiplexer has restarted.
    void MarkAsRestarting() { m_isRestarting = true; }
    bool IsRestarting() const { return m_isRestarting; } // Stays true if WaitForRestart() is cancelled.

    // Scans `loop`, or all loops if `loop` is negative. `callback` may be null.
    void UpdateInstrumentList(const IsCancelled& isCancelled, std::int32_t loop, IProgressCallback* callback,
                              bool forceReset);

    // Like UpdateInstrumentList(), but does not read the module configuration.
    void RebuildInstrumentList(const IsCancelled& isCancelled, std::int32_t loop, IProgressCallback* callback,
                               bool forceReset);

    void ReadModuleConfiguration();
    void ReportNonExsitedChannels(); // Shows an error for each instrument whose channel does not exist.

    // Both functions sort the instruments by loop. If `loop` is -1 or does not exist, GetDeviceInfos() returns the
    // instruments of all loops.
    std::vector<std::shared_ptr<DeviceInfo>> GetDeviceInfos(std::int32_t loop = -1) const;
    std::vector<InstrumentIdentity> GetInstrumentIdentities() const; // Thread-safe, even during a scan.

    // These functions close the connections to all instruments.
    void CloseConnections() noexcept;
    void AbortConnections() noexcept; // Thread-safe. Threads that are waiting for a response stop waiting.

    // These functions remove instruments from the list and close their connections.
    void ClearDeviceMap() noexcept;
    void RemoveLoop(std::int32_t loop);

    void ClearResetFlag() { m_isResetDone = false; } // The next scan will restart the multiplexer.

private:
    using Devices = std::vector<std::shared_ptr<DeviceInfo>>;
    class Scan;

    void CheckMultiplexerIdentity();
    bool TryWithReconnect(const std::function<bool()>& sendCommand);
    bool SendAMSModeCommand();
    std::optional<bool> HasFinishedRestart(); // Returns nullopt if the multiplexer does not respond.
    bool SendWithRetries(const char16_t* here, IHartAccess& target, std::uint8_t command, Text& response,
                         std::u16string_view request, std::chrono::milliseconds retryWait);
    bool GetMoreDeviceInfo(DeviceInfo& device);
    void GetNamesFromHartDB(InstrumentIdentity& device) const;
    bool HasLoop(std::int32_t loop) const;
    static void CloseConnections(const Devices& devices) noexcept;

    std::unique_ptr<Dependencies> m_dependencies; // Null before Initialize().
    mutable Event m_shutdownStarted{Event::Reset::Manual};
    XmlDocument m_hartDatabase;
    CAllowedMuxManager m_allowedMultiplexers;
    enum class MuxCheckResult
    {
        NotChecked,
        Allowed,
        NotAllowed
    } m_muxCheckResult = MuxCheckResult::NotChecked;

    std::uint32_t m_connectCountAtLastCheck = 0;
    std::optional<HartLongAddress> m_multiplexerAddress;
    std::atomic<bool> m_isResetDone = false; // If false, the next scan restarts the multiplexer.

    // True while the multiplexer may still be restarting. Do not clear this flag when the DTM goes offline or
    // reconnects, because the multiplexer continues to restart.
    bool m_isRestarting = false;

    // Guards the members below. Release it before sending a command or closing a connection, which can take seconds.
    mutable std::mutex m_mutex;
    std::map<std::uint8_t, std::shared_ptr<DeviceInfo>> m_devices; // The key is the loop number.
    std::shared_ptr<DeviceInfo> m_deviceBeingIdentified;
};
