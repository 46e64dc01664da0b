// Communicates with the multiplexer and the instruments behind it. Keeps a list of these instruments and their loops,
// and clears the list if a different multiplexer responds.
//
// Most functions block until the parent DTM responds. Call them on the command worker, never on the parent's thread.
// Functions that other threads may call are marked as thread-safe.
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
        std::function<std::uint8_t()> getPollingAddress; // Called before each connect, because the address can change.
        CDeviceTypeInterface& muxType;
    };

    ~CMuxKX20Communication() { ClearDeviceMap(); }

    // Must be called each time the frame connects the DTM to its parent.
    //
    // `hartDatabase` is a file with the names of manufacturers and device types. If the path is empty, instruments have
    // no such names. `allowedMultiplexers` is a file that lists the allowed multiplexers, scrambled with `scrambleKey`.
    // If the path is empty, the previous list is kept. Without any list, no multiplexer is allowed.
    void Initialize(Dependencies dependencies, const std::filesystem::path& hartDatabase,
                    const std::filesystem::path& allowedMultiplexers, std::span<const std::uint8_t> scrambleKey);

    // BeginShutdown() starts to shut down the communication. Scans, pauses and retries stop at their next step, and no
    // connection can be opened until the next call of Initialize(). Both functions are thread-safe.
    void BeginShutdown() { m_shutdownStarted.Set(); }
    bool IsShuttingDown() const { return m_shutdownStarted.Wait(std::chrono::milliseconds(0)); }

    // Waits for `duration`, but returns early if BeginShutdown() is called.
    void Pause(std::chrono::milliseconds duration) const { Clock::WaitForStop(duration, m_shutdownStarted); }

    // Shows an error message. `textKey` is a key in the language file. Has no effect after BeginShutdown(), because
    // errors are expected during shutdown.
    void SignalError(std::u16string_view textKey) const;

    // SendCommand() sends a command to the multiplexer, and SendHARTDeviceCommand() to an instrument. `request` and
    // `response` are hexadecimal strings. While the device is busy, both functions try again every `retryWait`, for up
    // to 50 attempts.
    //
    // They return false if the device reports an error, if the transmission fails, or if the device is still busy after
    // the last attempt or when BeginShutdown() is called. They throw CBaseException if the device does not respond.
    bool SendCommand(std::uint8_t command, Text& response, std::u16string_view request,
                     std::chrono::milliseconds retryWait);
    bool SendHARTDeviceCommand(DeviceInfo& device, std::uint8_t command, Text& response, std::u16string_view request,
                               std::chrono::milliseconds retryWait);

    // EnsureSynchronConnected() connects to the multiplexer, and EnsureConnected() to an instrument. Both functions
    // reuse an open connection, and throw CBaseException on failure.
    void EnsureSynchronConnected();
    void EnsureConnected(DeviceInfo& device);

    // Switches the multiplexer to AMS mode. The multiplexer forwards commands to the instruments only in this mode.
    // Returns false on failure.
    bool EnsureAMSMode();

    // Both functions return true if the connected multiplexer is on the list of allowed multiplexers.
    // IsAllowedMuxConnected() always checks again, while IsAllowedMuxConnectedCached() reuses the last result if there
    // is one.
    bool IsAllowedMuxConnected();
    bool IsAllowedMuxConnectedCached();

    // Returns true if the last check found a multiplexer that is not allowed.
    bool HasFoundForbiddenMux() const { return m_isMuxAllowed == MuxAllowed::No; }

    using IsCancelled = std::function<bool()>; // Polled during long operations. Returns true to cancel.

    // Waits until the multiplexer has restarted. Call this function or MarkAsRestarting() after each restart command.
    // The wait takes at least 5 seconds, because the restart may not begin immediately. A restart ends AMS mode, so
    // call EnsureAMSMode() afterwards.
    //
    // Returns false if the restart takes too long, or if the multiplexer does not respond for a minute.
    //
    // Also returns false if `isCancelled` returns true or BeginShutdown() is called. IsRestarting() then stays true,
    // even after the next Initialize(), and the next caller that needs the multiplexer must wait again.
    bool WaitForRestart(
        const IsCancelled& isCancelled = [] { return false; },
        const std::function<void(int percent)>& reportProgress = [](int) {});

    // Leaves the wait for the restart to the next caller that needs the multiplexer.
    void MarkAsRestarting() { m_isRestarting = true; }
    bool IsRestarting() const { return m_isRestarting; }

    // Both functions scan one loop for instruments, or all loops if `loop` is negative, and update the list. They
    // report errors to the user and to `callback`, which may be null.
    //
    // The multiplexer is restarted before the first scan, and before each scan with `forceReset`.
    //
    // UpdateInstrumentList() also calls ReadModuleConfiguration() and ReportNonExsitedChannels() after the scan.
    void UpdateInstrumentList(const IsCancelled& isCancelled, std::int32_t loop, IProgressCallback* callback,
                              bool forceReset);
    void RebuildInstrumentList(const IsCancelled& isCancelled, std::int32_t loop, IProgressCallback* callback,
                               bool forceReset);
    void ReadModuleConfiguration();
    void ReportNonExsitedChannels(); // Shows an error for each instrument whose channel does not exist.

    // Both functions return the instruments, ordered by loop. GetDeviceInfos() returns only the instrument on `loop`,
    // or all instruments if the multiplexer has no such loop. GetInstrumentIdentities() returns copies, and is
    // thread-safe even during a scan.
    std::vector<std::shared_ptr<DeviceInfo>> GetDeviceInfos(std::int32_t loop = -1) const;
    std::vector<InstrumentIdentity> GetInstrumentIdentities() const;

    // Closes the connections to all instruments, but keeps the instruments in the list.
    void CloseConnections() noexcept;

    // Aborts the connections to all instruments without waiting for the parent. Threads that are waiting for a response
    // from an instrument stop waiting. Thread-safe.
    void AbortConnections() noexcept;

    // ClearDeviceMap() removes all instruments from the list and closes their connections. RemoveLoop() does the same
    // for the instrument on `loop`.
    void ClearDeviceMap() noexcept;
    void RemoveLoop(std::int32_t loop);

    void ClearResetFlag() { m_isResetDone = false; } // Makes the next scan restart the multiplexer.

private:
    using Devices = std::vector<std::shared_ptr<DeviceInfo>>;
    class Scan;

    void CheckMultiplexerIdentity(); // Sets m_isMuxAllowed, unless it is already decided.

    // Calls `sendCommand`, which must send a command to the multiplexer and return true on success. If the multiplexer
    // does not respond, opens a new connection and calls `sendCommand` again.
    bool TryWithReconnect(const std::function<bool()>& sendCommand);

    bool SendAMSModeCommand(); // Throws CBaseException if the multiplexer does not respond.

    // Asks the multiplexer once whether it has finished its restart. Returns nullopt if it does not respond.
    std::optional<bool> HasFinishedRestart();

    bool SendWithRetries(const char16_t* here, IHartAccess& target, std::uint8_t command, Text& response,
                         std::u16string_view request, std::chrono::milliseconds retryWait);
    bool GetMoreDeviceInfo(DeviceInfo& device);
    void GetNamesFromHartDB(InstrumentIdentity& device) const;
    bool HasChannel(std::int32_t loop) const;
    static void CloseConnections(const Devices& devices) noexcept;

    std::unique_ptr<Dependencies> m_dependencies; // Null before Initialize().
    mutable Event m_shutdownStarted{Event::Reset::Manual};
    XmlDocument m_hartDatabase;
    CAllowedMuxManager m_allowedMultiplexers;
    enum class MuxAllowed
    {
        Undecided,
        Yes,
        No
    } m_isMuxAllowed = MuxAllowed::Undecided;
    std::uint32_t m_checkedConnectCount = 0; // If the connect count has changed, m_isMuxAllowed is outdated.
    std::optional<HartLongAddress> m_multiplexerAddress; // The instruments in m_devices belong to this multiplexer.
    std::atomic<bool> m_isResetDone = false;             // If false, the next scan restarts the multiplexer.
    bool m_isRestarting = false;                         // Stays true if WaitForRestart() is cancelled.

    // Guards the members below. Never locked while a command is sent or a connection is closed.
    mutable std::mutex m_mutex;
    std::map<std::uint8_t, std::shared_ptr<DeviceInfo>> m_devices; // The key is the loop number.
    std::shared_ptr<DeviceInfo> m_deviceBeingIdentified;           // A new instrument that is not in m_devices yet.
};
