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

// Use this class on the command worker thread, or while that thread is not running. Most functions wait for the parent
// DTM, which cannot respond while the DTM's thread is blocked. Not thread-safe, except where noted.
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

    // Call this each time the DTM gets a parent DTM. An empty `allowedMultiplexers` path keeps the current list.
    void Initialize(Dependencies dependencies, const std::filesystem::path& hartDatabase,
                    const std::filesystem::path& allowedMultiplexers, std::span<const std::uint8_t> scrambleKey);

    // Ends any running scan, wait or retry early. Prevents new connections until the next Initialize(). Thread-safe.
    void BeginShutdown() { m_shutdownStarted.Set(); }
    bool IsShuttingDown() const { return m_shutdownStarted.Wait(std::chrono::milliseconds(0)); } // Thread-safe.

    // Waits for `duration`, but returns early if BeginShutdown() is called.
    void Pause(std::chrono::milliseconds duration) const { Clock::WaitForStop(duration, m_shutdownStarted); }

    // Shows the user the error message for `textKey`, except during a shutdown, when errors are normal.
    void SignalError(std::u16string_view textKey) const;

    // Sends `request` (hexadecimal), and repeats it while the multiplexer is busy. Returns false if the multiplexer
    // reports an error or stays busy. Throws CBaseException if the multiplexer does not respond.
    bool SendCommand(std::uint8_t command, Text& response, std::u16string_view request,
                     std::chrono::milliseconds retryWait);

    // Like SendCommand(), but for an instrument. Opens the connection if there is none yet.
    bool SendHARTDeviceCommand(DeviceInfo& device, std::uint8_t command, Text& response, std::u16string_view request,
                               std::chrono::milliseconds retryWait);

    // Opens a connection to the multiplexer if there is none yet. Throws CBaseException on failure.
    void EnsureSynchronConnected();

    // Opens a connection to the instrument if there is none yet. Throws CBaseException on failure.
    void EnsureConnected(DeviceInfo& device);

    // Switches the multiplexer to AMS mode, in which it forwards commands to the instruments.
    bool EnsureAMSMode();

    // Reads the multiplexer's identity, and returns true if its model is on the list of allowed multiplexers.
    bool IsAllowedMuxConnected();

    // Like IsAllowedMuxConnected(), but reuses the result of the last check if possible.
    bool IsAllowedMuxConnectedCached();

    // Returns true if the last check found a multiplexer that is not allowed.
    bool HasFoundForbiddenMux() const { return m_muxCheckResult == MuxCheckResult::NotAllowed; }

    // Long operations call this function repeatedly, and stop when it returns true.
    using IsCancelled = std::function<bool()>;

    // Waits until the multiplexer has restarted. Returns false on failure or cancellation. The restart turns AMS mode
    // off, so call EnsureAMSMode() afterwards.
    bool WaitForRestart(
        const IsCancelled& isCancelled = [] { return false; },
        const std::function<void(int percent)>& reportProgress = [](int) {});

    // Makes the next command wait until the multiplexer has restarted.
    void MarkAsRestarting() { m_isRestarting = true; }
    bool IsRestarting() const { return m_isRestarting; } // Stays true if WaitForRestart() is cancelled.

    // Updates the instrument list by scanning `loop`, or all loops if `loop` is negative. `callback` may be null.
    void UpdateInstrumentList(const IsCancelled& isCancelled, std::int32_t loop, IProgressCallback* callback,
                              bool forceReset);

    // Like UpdateInstrumentList(), but does not read the module configuration.
    void RebuildInstrumentList(const IsCancelled& isCancelled, std::int32_t loop, IProgressCallback* callback,
                               bool forceReset);

    void ReadModuleConfiguration();
    void ReportNonExsitedChannels(); // Shows an error for each instrument whose channel does not exist.

    // Returns the instrument on `loop`. If `loop` is invalid, returns all instruments, sorted by loop.
    std::vector<std::shared_ptr<DeviceInfo>> GetDeviceInfos(std::int32_t loop = -1) const;

    // Returns the identities of all instruments, ordered by loop. Thread-safe, even during a scan.
    std::vector<InstrumentIdentity> GetInstrumentIdentities() const;

    // Closes the connections to all instruments. The instruments stay in the instrument list.
    void CloseConnections() noexcept;

    // Aborts all connections to the instruments, which also wakes the threads that wait for a response. Thread-safe.
    void AbortConnections() noexcept;

    void ClearDeviceMap() noexcept;     // Removes all instruments from the list and closes their connections.
    void RemoveLoop(std::int32_t loop); // Removes the instrument on `loop` and closes its connection.

    void ClearResetFlag() { m_isResetDone = false; } // The next scan will restart the multiplexer.

private:
    using Devices = std::vector<std::shared_ptr<DeviceInfo>>;
    class Scan;

    // Checks whether the multiplexer is allowed, unless m_muxCheckResult already contains the result.
    void CheckMultiplexerIdentity();

    // Calls `sendCommand`. If the multiplexer does not respond, opens a new connection and calls `sendCommand` again.
    bool TryWithReconnect(const std::function<bool()>& sendCommand);

    bool SendAMSModeCommand(); // Throws CBaseException if the multiplexer does not respond.

    // Returns nullopt if the multiplexer does not respond.
    std::optional<bool> HasFinishedRestart();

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

    // How many connections to the multiplexer had been opened by the time of the last multiplexer check. If more have
    // been opened since, m_muxCheckResult is out of date, because a different multiplexer may be connected now.
    std::uint32_t m_connectCountAtLastCheck = 0;

    // The address of the multiplexer to which the instruments in m_devices are connected.
    std::optional<HartLongAddress> m_multiplexerAddress;
    std::atomic<bool> m_isResetDone = false; // If false, the next scan restarts the multiplexer.

    // True if the multiplexer may still be restarting. Do not clear this flag when the DTM goes offline or reconnects,
    // because the restart continues in the meantime.
    bool m_isRestarting = false;

    // Guards the members below. Release it before sending a command or closing a connection, which can take seconds.
    mutable std::mutex m_mutex;
    std::map<std::uint8_t, std::shared_ptr<DeviceInfo>> m_devices; // The key is the loop number.
    std::shared_ptr<DeviceInfo> m_deviceBeingIdentified;           // Added to m_devices once it has been identified.
};
