// Communicates with the multiplexer and with the instruments behind it, and remembers which instrument is on which
// loop. If a different multiplexer responds, all remembered instruments are discarded.
//
// Commands and scans run on the command worker, one after the other. They block until the parent responds, so never
// call them on the parent's thread. Functions that other threads may call are marked as thread-safe.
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
        const IFdtInterfaceAccess& parent;
        CHartAccessSynchron& multiplexer;
        std::function<std::uint8_t()> pollingAddress; // Returns the polling address of the multiplexer.
        CDeviceTypeInterface& muxType;
    };

    ~CMuxKX20Communication() { ClearDeviceMap(); }

    // Must be called each time the frame sets the communication. Both paths may be empty. Without the HART database,
    // the names of manufacturers and device types stay empty. Without a path to the list of allowed devices, the
    // previous list remains valid. If no list has been loaded yet, no multiplexer is allowed.
    void Initialize(Dependencies dependencies, const std::filesystem::path& hartDatabase,
                    const std::filesystem::path& allowedDevices, std::span<const std::uint8_t> scrambleKey);

    // Starts to shut down the communication. Scans, pauses and retries stop at their next step, and no connection can
    // be opened until the next call of Initialize(). Thread-safe, like HasEnded().
    void End() { m_hasEnded.Set(); }
    bool HasEnded() const { return m_hasEnded.Wait(std::chrono::milliseconds(0)); }

    // Returns early if the communication ends.
    void Pause(std::chrono::milliseconds length) const { Clock::Pause(length, m_hasEnded); }

    // Shows the text with this key to the user. Has no effect after the communication has ended, because errors during
    // the shutdown do not concern the user.
    void SignalError(std::u16string_view textKey) const;

    // SendCommand() sends a command to the multiplexer, SendHARTDeviceCommand() to an instrument. Request and response
    // are hexadecimal strings. If the device is busy, the command is repeated after `retryWait`, up to 50 attempts in
    // total.
    //
    // Both functions return false if the device is still busy after the last attempt or when the communication ends, if
    // the device returns another error code, or if the transmission was disturbed. They throw CBaseException if the
    // device does not respond.
    bool SendCommand(std::uint8_t command, Text& response, std::u16string_view request,
                     std::chrono::milliseconds retryWait);
    bool SendHARTDeviceCommand(DeviceInfo& device, std::uint8_t command, Text& response, std::u16string_view request,
                               std::chrono::milliseconds retryWait);

    // EnsureSynchronConnected() opens the connection to the multiplexer, EnsureConnected() the connection to an
    // instrument, unless it is already open. Both functions throw CBaseException on failure.
    void EnsureSynchronConnected();
    void EnsureConnected(DeviceInfo& device);

    // Switches the multiplexer to AMS mode, in which it forwards commands to the instruments. Returns false on failure.
    bool EnsureAMSMode();

    // Both functions return whether the DTM may serve the connected multiplexer. IsAllowedMuxConnected() always
    // identifies the multiplexer again. IsAllowedMuxConnectedCached() does so only if the result is not known yet.
    bool IsAllowedMuxConnected();
    bool IsAllowedMuxConnectedCached();

    // Returns whether the last identification found a multiplexer that the DTM must not serve.
    bool HasFoundForbiddenMux() const { return m_isAllowed == Allowed::No; }

    using IsCancelled = std::function<bool()>; // Called repeatedly during a scan or a wait.

    // Waits until the multiplexer has restarted. Must be called after each restart command. Afterwards the caller must
    // call EnsureAMSMode, because a restart ends the AMS mode. The wait takes at least 5 seconds, because the restart
    // may not have begun yet.
    //
    // Returns false after too many status requests, after a minute without a response, if the caller cancels, or if the
    // communication ends. In the last two cases IsRestarting() stays true, even in the next communication, and the next
    // caller that needs the multiplexer must wait for the restart.
    bool WaitForRestart(
        const IsCancelled& isCancelled = [] { return false; },
        const std::function<void(int percent)>& reportProgress = [](int) {});

    // Must be called after a restart command if the caller does not call WaitForRestart.
    void MarkAsRestarting() { m_isRestarting = true; }
    bool IsRestarting() const { return m_isRestarting; }

    // Both functions search one loop for instruments, or all loops if `loop` is negative, and store the instruments
    // found. If `forceReset` is true, the multiplexer is restarted first, even if this has already been done in this
    // communication. Errors are reported to the user and to the callback, which may be null.
    //
    // UpdateInstrumentList() then also reads the module configuration and calls ReportNonExsitedChannels().
    void UpdateInstrumentList(const IsCancelled& isCancelled, std::int32_t loop, IProgressCallback* callback,
                              bool forceReset);
    void RebuildInstrumentList(const IsCancelled& isCancelled, std::int32_t loop, IProgressCallback* callback,
                               bool forceReset);
    void ReadModuleConfiguration();
    void ReportNonExsitedChannels(); // Reports instruments on channels that the multiplexer does not have.

    // Both functions return the known instruments, ordered by loop. If the multiplexer does not have the given loop,
    // GetDeviceInfos() returns the instruments of all loops. GetInstrumentIdentities() returns copies and is
    // thread-safe, even during a scan.
    std::vector<std::shared_ptr<DeviceInfo>> GetDeviceInfos(std::int32_t loop = -1) const;
    std::vector<InstrumentIdentity> GetInstrumentIdentities() const;

    // Closes the connections to all instruments. The instruments stay in the list.
    void CloseConnections() noexcept;

    // Aborts the connections to all instruments without waiting for the parent. Calls that are waiting for an
    // instrument return. Thread-safe.
    void AbortConnections() noexcept;

    // ClearDeviceMap() removes all instruments from the list, RemoveLoop() only the instrument on one loop. Both
    // functions first close the connections.
    void ClearDeviceMap() noexcept;
    void RemoveLoop(std::int32_t loop);

    void ClearResetFlag() { m_isResetDone = false; } // The next scan will begin with a restart of the multiplexer.

private:
    using Devices = std::vector<std::shared_ptr<DeviceInfo>>;
    class Scan;

    void IdentifyMultiplexer(); // Does nothing if the result is already known.

    // Calls `ask`. If the multiplexer does not respond, opens a new connection and calls `ask` again.
    bool TryWithReconnect(const std::function<bool()>& ask);

    bool SetAMSMode(); // Throws CBaseException if the multiplexer does not respond.

    // Sends one status request. Returns nullopt if the multiplexer does not respond.
    std::optional<bool> HasRestarted();

    bool Send(const char16_t* here, IHartAccess& target, std::uint8_t command, Text& response,
              std::u16string_view request, std::chrono::milliseconds retryWait);
    bool GetMoreDeviceInfo(DeviceInfo& device);
    void GetNamesFromHartDB(InstrumentIdentity& device) const;
    bool HasChannel(std::int32_t loop) const;
    static void CloseConnections(const Devices& devices) noexcept;

    std::unique_ptr<Dependencies> m_dependencies; // Null before Initialize.
    mutable Event m_hasEnded{Event::Reset::Manual};
    XmlDocument m_hartDatabase;
    CAllowedMuxManager m_allowedDevices;
    enum class Allowed
    {
        Undecided,
        Yes,
        No
    } m_isAllowed = Allowed::Undecided;
    std::uint32_t m_connectCount = 0;                    // The connection for which m_isAllowed is valid.
    std::optional<HartLongAddress> m_multiplexerAddress; // The instruments in m_devices belong to this multiplexer.
    std::atomic<bool> m_isResetDone = false;             // If false, the next scan begins with a restart.
    bool m_isRestarting = false;                         // True until WaitForRestart has succeeded or given up.

    // Guards the members below. Not held while a command is sent or a connection is closed.
    mutable std::mutex m_mutex;
    std::map<std::uint8_t, std::shared_ptr<DeviceInfo>> m_devices; // The key is the loop number.
    std::shared_ptr<DeviceInfo> m_deviceBeingIdentified;           // Set during a scan. Not in m_devices yet.
};
