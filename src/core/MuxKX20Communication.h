// Communicates with the multiplexer and with the instruments behind it. Keeps a list of the instruments, with the loop
// to which each of them is connected. If a different multiplexer responds, the list is cleared.
//
// Most functions run on the command worker. They block until the parent DTM responds, so never call them on the
// parent's thread. Functions that other threads may call are marked as thread-safe.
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
    // The objects that this class uses. They must outlive the CMuxKX20Communication object.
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
    // `hartDatabase` is the file with the names of manufacturers and device types. If the path is empty, the names stay
    // empty. `allowedDevices` is the file with the list of allowed multiplexers. If the path is empty, the list from
    // the previous call stays valid. If no list has ever been loaded, no multiplexer is allowed.
    void Initialize(Dependencies dependencies, const std::filesystem::path& hartDatabase,
                    const std::filesystem::path& allowedDevices, std::span<const std::uint8_t> scrambleKey);

    // Starts to shut down the communication. Scans, pauses and retries stop at their next step. No connection can be
    // opened until the next call of Initialize(). End() and HasEnded() are thread-safe.
    void End() { m_hasEnded.Set(); }
    bool HasEnded() const { return m_hasEnded.Wait(std::chrono::milliseconds(0)); }

    // Waits for `length`, or until End() is called.
    void Pause(std::chrono::milliseconds length) const { Clock::WaitForStop(length, m_hasEnded); }

    // Shows an error message. `textKey` is a key in the language file. Has no effect after End(), because errors during
    // the shutdown do not concern the user.
    void SignalError(std::u16string_view textKey) const;

    // Send a command to the multiplexer or to an instrument. `request` and `response` are hexadecimal strings. If the
    // device is busy, the command is repeated after `retryWait`. It is sent at most 50 times.
    //
    // Both functions return false if the device returns an error or stays busy, if the transmission was disturbed, or
    // if the communication ends. They throw CBaseException if the device does not respond.
    bool SendCommand(std::uint8_t command, Text& response, std::u16string_view request,
                     std::chrono::milliseconds retryWait);
    bool SendHARTDeviceCommand(DeviceInfo& device, std::uint8_t command, Text& response, std::u16string_view request,
                               std::chrono::milliseconds retryWait);

    // Open the connection to the multiplexer or to an instrument, unless it is already open. Both functions throw
    // CBaseException on failure.
    void EnsureSynchronConnected();
    void EnsureConnected(DeviceInfo& device);

    // Switches the multiplexer to AMS mode. The multiplexer forwards commands to the instruments only in this mode.
    // Returns false on failure.
    bool EnsureAMSMode();

    // Return true if the connected multiplexer is in the list of allowed devices. IsAllowedMuxConnected() always reads
    // the identity of the multiplexer again. IsAllowedMuxConnectedCached() uses the previous result if there is one.
    bool IsAllowedMuxConnected();
    bool IsAllowedMuxConnectedCached();

    // Returns true if the last check found a multiplexer that is not allowed.
    bool HasFoundForbiddenMux() const { return m_isAllowed == Allowed::No; }

    using IsCancelled = std::function<bool()>; // Called repeatedly. Returns true to cancel.

    // Waits until the multiplexer has restarted. Must be called after each restart command. A restart ends AMS mode, so
    // call EnsureAMSMode() afterwards. The wait takes at least 5 seconds, because the restart may begin with a delay.
    //
    // Returns false if the restart takes too many status requests, if the multiplexer does not respond for a minute, if
    // `isCancelled` returns true, or if the communication ends. In the last two cases, the restart continues, and
    // IsRestarting() stays true, even after the next Initialize(). The next caller that needs the multiplexer must then
    // wait for the end of the restart.
    bool WaitForRestart(
        const IsCancelled& isCancelled = [] { return false; },
        const std::function<void(int percent)>& reportProgress = [](int) {});

    // Must be called after a restart command, unless the caller calls WaitForRestart().
    void MarkAsRestarting() { m_isRestarting = true; }
    bool IsRestarting() const { return m_isRestarting; }

    // Scan the loops for instruments and update the list. If `loop` is negative, all loops are scanned, otherwise only
    // this loop. Errors are reported to the user and to `callback`, which may be null.
    //
    // If `forceReset` is true, the multiplexer is restarted before the scan. Otherwise it is restarted only before the
    // first scan.
    //
    // UpdateInstrumentList() also calls ReadModuleConfiguration() and ReportNonExsitedChannels() afterwards.
    void UpdateInstrumentList(const IsCancelled& isCancelled, std::int32_t loop, IProgressCallback* callback,
                              bool forceReset);
    void RebuildInstrumentList(const IsCancelled& isCancelled, std::int32_t loop, IProgressCallback* callback,
                               bool forceReset);
    void ReadModuleConfiguration();
    void ReportNonExsitedChannels(); // Shows an error for each instrument on a missing channel.

    // Return the list of instruments, ordered by loop. If the multiplexer has a loop with the number `loop`,
    // GetDeviceInfos() returns only the instrument on this loop. GetInstrumentIdentities() returns copies, and is
    // thread-safe even during a scan.
    std::vector<std::shared_ptr<DeviceInfo>> GetDeviceInfos(std::int32_t loop = -1) const;
    std::vector<InstrumentIdentity> GetInstrumentIdentities() const;

    // Closes the connections to all instruments. The instruments stay in the list.
    void CloseConnections() noexcept;

    // Aborts the connections to all instruments without waiting for the parent. Threads that are waiting for a
    // response from an instrument stop waiting. Thread-safe.
    void AbortConnections() noexcept;

    // Close the connections to all instruments, or to the instrument on one loop, and remove these instruments from the
    // list.
    void ClearDeviceMap() noexcept;
    void RemoveLoop(std::int32_t loop);

    void ClearResetFlag() { m_isResetDone = false; } // The next scan restarts the multiplexer.

private:
    using Devices = std::vector<std::shared_ptr<DeviceInfo>>;
    class Scan;

    void IdentifyMultiplexer(); // Has no effect if m_isAllowed is already known.

    // Calls `sendCommand`, which must send a command to the multiplexer and return true on success. If the multiplexer
    // does not respond, opens a new connection and calls `sendCommand` again.
    bool TryWithReconnect(const std::function<bool()>& sendCommand);

    bool SetAMSMode(); // Throws CBaseException if the multiplexer does not respond.

    // Sends one status request. Returns true if the multiplexer has finished its restart, or nullopt if it does not
    // respond.
    std::optional<bool> HasRestarted();

    bool SendWithRetries(const char16_t* here, IHartAccess& target, std::uint8_t command, Text& response,
                         std::u16string_view request, std::chrono::milliseconds retryWait);
    bool GetMoreDeviceInfo(DeviceInfo& device);
    void GetNamesFromHartDB(InstrumentIdentity& device) const;
    bool HasChannel(std::int32_t loop) const;
    static void CloseConnections(const Devices& devices) noexcept;

    std::unique_ptr<Dependencies> m_dependencies; // Null before Initialize().
    mutable Event m_hasEnded{Event::Reset::Manual};
    XmlDocument m_hartDatabase;
    CAllowedMuxManager m_allowedDevices;
    enum class Allowed
    {
        Undecided,
        Yes,
        No
    } m_isAllowed = Allowed::Undecided;
    std::uint32_t m_lastConnectCount = 0;                // If GetConnectCount() differs, m_isAllowed is outdated.
    std::optional<HartLongAddress> m_multiplexerAddress; // The instruments in m_devices belong to this multiplexer.
    std::atomic<bool> m_isResetDone = false;             // If false, the next scan restarts the multiplexer.
    bool m_isRestarting = false;                         // Reset by WaitForRestart(), unless it is cancelled.

    // Guards the members below. Never locked while a command is sent or a connection is closed.
    mutable std::mutex m_mutex;
    std::map<std::uint8_t, std::shared_ptr<DeviceInfo>> m_devices; // The key is the loop number.
    std::shared_ptr<DeviceInfo> m_deviceBeingIdentified;           // A new instrument that is not in m_devices yet.
};
