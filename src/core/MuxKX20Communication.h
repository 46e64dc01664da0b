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

// Unless marked as thread-safe, call these functions only on the command worker thread, or while it is not running.
// Most of them wait for the parent DTM. If they blocked the DTM's thread, the parent DTM could not respond.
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

    // Call this each time the DTM is connected to its parent DTM. An empty `allowedMultiplexers` path keeps the current
    // list of allowed multiplexers.
    void Initialize(Dependencies dependencies, const std::filesystem::path& hartDatabase,
                    const std::filesystem::path& allowedMultiplexers, std::span<const std::uint8_t> scrambleKey);

    // Stops scans, pauses and retries early. No new connections can be opened until the next Initialize(). Thread-safe.
    void BeginShutdown() { m_shutdownStarted.Set(); }
    bool IsShuttingDown() const { return m_shutdownStarted.Wait(std::chrono::milliseconds(0)); } // Thread-safe.

    // Waits for `duration`, but returns early if BeginShutdown() is called.
    void Pause(std::chrono::milliseconds duration) const { Clock::WaitForStop(duration, m_shutdownStarted); }

    // Shows the user the error message for `textKey`. Does nothing during a shutdown, because errors are normal then.
    void SignalError(std::u16string_view textKey) const;

    // Sends a command to the multiplexer, and tries again every `retryWait` while the multiplexer is busy. Returns
    // false if the multiplexer reports an error or stays busy, and throws CBaseException if it does not respond.
    // `request` and `response` contain the command's data in hexadecimal.
    bool SendCommand(std::uint8_t command, Text& response, std::u16string_view request,
                     std::chrono::milliseconds retryWait);

    // Like SendCommand(), but for an instrument. Opens the connection if there is none yet.
    bool SendHARTDeviceCommand(DeviceInfo& device, std::uint8_t command, Text& response, std::u16string_view request,
                               std::chrono::milliseconds retryWait);

    // Opens a connection to the multiplexer if there is none yet. Throws CBaseException on failure.
    void EnsureSynchronConnected();

    // Opens a connection to the instrument if there is none yet. Throws CBaseException on failure.
    void EnsureConnected(DeviceInfo& device);

    // Switches the multiplexer to AMS mode, in which it forwards commands to the instruments. Returns false on failure.
    bool EnsureAMSMode();

    // Asks the connected multiplexer for its identity, and returns true if this model is on the list of allowed
    // multiplexers.
    bool IsAllowedMuxConnected();

    // Like IsAllowedMuxConnected(), but only asks the multiplexer if the answer is not known yet.
    bool IsAllowedMuxConnectedCached();

    // Returns true if the last check found a multiplexer that is not allowed.
    bool HasFoundForbiddenMux() const { return m_muxCheckResult == MuxCheckResult::NotAllowed; }

    using IsCancelled = std::function<bool()>; // Called repeatedly during long operations. Return true to cancel.

    // Returns false if the restart fails or the wait is cancelled. A restart turns AMS mode off, so call
    // EnsureAMSMode() before sending commands to the instruments.
    bool WaitForRestart(
        const IsCancelled& isCancelled = [] { return false; },
        const std::function<void(int percent)>& reportProgress = [](int) {});

    // Call this if you restart the multiplexer without waiting for it to come back. The command worker then waits
    // before it uses the multiplexer again.
    void MarkAsRestarting() { m_isRestarting = true; }
    bool IsRestarting() const { return m_isRestarting; } // Stays true if WaitForRestart() is cancelled.

    // Updates the instrument list by scanning `loop`, or all loops if `loop` is negative. `callback` may be null.
    void UpdateInstrumentList(const IsCancelled& isCancelled, std::int32_t loop, IProgressCallback* callback,
                              bool forceReset);

    // Asks the multiplexer which instruments are connected, and rebuilds the instrument list. Call
    // UpdateInstrumentList() instead if you also need the module configuration.
    void RebuildInstrumentList(const IsCancelled& isCancelled, std::int32_t loop, IProgressCallback* callback,
                               bool forceReset);

    void ReadModuleConfiguration();
    void ReportNonExsitedChannels(); // Shows an error for each instrument whose channel does not exist.

    // Returns the instrument on `loop`, or all instruments, sorted by loop, if `loop` is not a valid loop number.
    std::vector<std::shared_ptr<DeviceInfo>> GetDeviceInfos(std::int32_t loop = -1) const;

    // Returns the identities of all instruments, ordered by loop. Thread-safe, even during a scan.
    std::vector<InstrumentIdentity> GetInstrumentIdentities() const;

    // Closes the connections to all instruments. The instruments stay in the instrument list.
    void CloseConnections() noexcept;

    // Drops all connections to the instruments at once, without disconnecting properly. Threads that are waiting for a
    // response stop waiting. Thread-safe.
    void AbortConnections() noexcept;

    void ClearDeviceMap() noexcept;     // Removes all instruments from the list and closes their connections.
    void RemoveLoop(std::int32_t loop); // Removes the instrument on `loop` and closes its connection.

    void ClearResetFlag() { m_isResetDone = false; } // The next scan will restart the multiplexer.

private:
    using Devices = std::vector<std::shared_ptr<DeviceInfo>>;
    class Scan;

    // Checks whether the multiplexer is on the list of allowed multiplexers, and remembers the result in
    // m_muxCheckResult. Does nothing if the result is already known.
    void CheckMultiplexerIdentity();

    // Calls `sendCommand`, which returns true on success. If the multiplexer does not respond, opens a new connection
    // and tries again.
    bool TryWithReconnect(const std::function<bool()>& sendCommand);

    bool SendAMSModeCommand(); // Throws CBaseException if the multiplexer does not respond.

    // Returns true if the multiplexer has restarted, false if it is still restarting, and nullopt if it does not
    // respond.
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
    // The value of GetConnectCount() for which m_muxCheckResult is valid. A different value means a new connection, so
    // check the multiplexer again.
    std::uint32_t m_connectCountAtLastCheck = 0;
    std::optional<HartLongAddress> m_multiplexerAddress; // The instruments in m_devices belong to this multiplexer.
    std::atomic<bool> m_isResetDone = false;             // If false, the next scan restarts the multiplexer.
    // Set while the multiplexer may still be restarting, so that the next command waits. Do not clear this in
    // Initialize(): the restart continues while the DTM is offline.
    bool m_isRestarting = false;

    // Guards the members below. Release it before sending a command or closing a connection, which can take seconds.
    mutable std::mutex m_mutex;
    std::map<std::uint8_t, std::shared_ptr<DeviceInfo>> m_devices; // The key is the loop number.
    std::shared_ptr<DeviceInfo> m_deviceBeingIdentified;           // Added to m_devices once it has been identified.
};
