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

// Call these functions only on the command worker thread, except for those marked as thread-safe. Most of them block
// until the parent DTM responds.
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

    // Call this each time the DTM is connected to its parent DTM. If the path `allowedMultiplexers` is empty, the
    // current list of allowed multiplexers is kept.
    void Initialize(Dependencies dependencies, const std::filesystem::path& hartDatabase,
                    const std::filesystem::path& allowedMultiplexers, std::span<const std::uint8_t> scrambleKey);

    // Makes scans, pauses and retries end early, and prevents new connections until the next Initialize(). Thread-safe.
    void BeginShutdown() { m_shutdownStarted.Set(); }
    bool IsShuttingDown() const { return m_shutdownStarted.Wait(std::chrono::milliseconds(0)); } // Thread-safe.

    // Waits for `duration`, but returns early if BeginShutdown() is called.
    void Pause(std::chrono::milliseconds duration) const { Clock::WaitForStop(duration, m_shutdownStarted); }

    // Shows the error message with the key `textKey` in the language file. Has no effect during a shutdown, when errors
    // are expected.
    void SignalError(std::u16string_view textKey) const;

    // Sends a command with its data in hexadecimal, and retries every `retryWait` while the multiplexer is busy.
    // Returns false if it responds with an error or stays busy, but throws CBaseException if it does not respond at
    // all.
    bool SendCommand(std::uint8_t command, Text& response, std::u16string_view request,
                     std::chrono::milliseconds retryWait);

    // Like SendCommand(), but sends the command to an instrument, and connects to it first if necessary.
    bool SendHARTDeviceCommand(DeviceInfo& device, std::uint8_t command, Text& response, std::u16string_view request,
                               std::chrono::milliseconds retryWait);

    // Connects to the multiplexer, unless a connection is already open. Throws CBaseException on failure.
    void EnsureSynchronConnected();

    // Connects to an instrument, unless a connection is already open. Throws CBaseException on failure.
    void EnsureConnected(DeviceInfo& device);

    // Switches the multiplexer to AMS mode, in which it forwards commands to the instruments. Returns false on failure.
    bool EnsureAMSMode();

    // Reads the identity of the connected multiplexer. Returns true if this model is on the list of allowed
    // multiplexers.
    bool IsAllowedMuxConnected();

    // Returns the result of the last check, or checks the multiplexer if there is no result yet.
    bool IsAllowedMuxConnectedCached();

    // Returns true if the last check found a multiplexer that is not allowed.
    bool HasFoundForbiddenMux() const { return m_muxCheckResult == MuxCheckResult::NotAllowed; }

    using IsCancelled = std::function<bool()>; // Polled during long operations. Returns true to cancel.

    // Returns false if the restart fails or the wait is cancelled. Call EnsureAMSMode() afterwards, because the
    // restarted multiplexer does not forward commands to the instruments.
    bool WaitForRestart(
        const IsCancelled& isCancelled = [] { return false; },
        const std::function<void(int percent)>& reportProgress = [](int) {});

    // Call this after you restart the multiplexer without waiting for it. The command worker then waits until the
    // restart is complete before it uses the multiplexer again.
    void MarkAsRestarting() { m_isRestarting = true; }
    bool IsRestarting() const { return m_isRestarting; } // Stays true if the wait is cancelled.

    // Scans `loop`, or all loops if `loop` is negative, and updates the list of instruments. `callback` may be null.
    void UpdateInstrumentList(const IsCancelled& isCancelled, std::int32_t loop, IProgressCallback* callback,
                              bool forceReset);

    // Asks the multiplexer which instruments are connected, and rebuilds the instrument list. Call
    // UpdateInstrumentList() instead if you also need the module configuration.
    void RebuildInstrumentList(const IsCancelled& isCancelled, std::int32_t loop, IProgressCallback* callback,
                               bool forceReset);

    void ReadModuleConfiguration();
    void ReportNonExsitedChannels(); // Shows an error for each instrument whose channel does not exist.

    // Returns the instrument on `loop`. With -1, or any other number that is not a loop, returns all instruments,
    // ordered by loop.
    std::vector<std::shared_ptr<DeviceInfo>> GetDeviceInfos(std::int32_t loop = -1) const;

    // Returns the identities of all instruments, ordered by loop. Thread-safe, even during a scan.
    std::vector<InstrumentIdentity> GetInstrumentIdentities() const;

    // Closes the connections to all instruments, but keeps the instruments in the list.
    void CloseConnections() noexcept;

    // Drops the connections to all instruments immediately, without a proper disconnect. Any thread that is waiting for
    // a response is woken up. Thread-safe.
    void AbortConnections() noexcept;

    void ClearDeviceMap() noexcept;     // Removes all instruments from the list and closes their connections.
    void RemoveLoop(std::int32_t loop); // Removes the instrument on `loop` and closes its connection.

    void ClearResetFlag() { m_isResetDone = false; } // Makes the next scan restart the multiplexer.

private:
    using Devices = std::vector<std::shared_ptr<DeviceInfo>>;
    class Scan;

    // Checks whether the multiplexer is on the list of allowed ones and stores the answer in m_muxCheckResult. Does
    // nothing if the answer is already known.
    void CheckMultiplexerIdentity();

    // Calls `sendCommand`, which returns true on success. If the multiplexer does not respond, opens a new connection
    // and tries again.
    bool TryWithReconnect(const std::function<bool()>& sendCommand);

    bool SendAMSModeCommand(); // Throws CBaseException if the multiplexer does not respond.

    // Returns false if the multiplexer is still restarting, and nullopt if it does not respond.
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
    std::uint32_t m_connectCountAtLastCheck = 0; // If the connect count has changed, m_muxCheckResult is outdated.
    std::optional<HartLongAddress> m_multiplexerAddress; // The instruments in m_devices belong to this multiplexer.
    std::atomic<bool> m_isResetDone = false;             // If false, the next scan restarts the multiplexer.
    // True while the multiplexer may still be restarting. The next scan waits until it has finished.
    bool m_isRestarting = false;

    // Guards the members below. Do not hold it while sending a command or closing a connection, because either can take
    // seconds.
    mutable std::mutex m_mutex;
    std::map<std::uint8_t, std::shared_ptr<DeviceInfo>> m_devices; // The key is the loop number.
    std::shared_ptr<DeviceInfo> m_deviceBeingIdentified;           // A new instrument that is not in m_devices yet.
};
