// Speaks with the multiplexer, and through it with the instruments on its loops. It knows for every loop which
// instrument sits there, and forgets all of them when another multiplexer answers.
//
// Commands and scans run on the command worker, one after the other. They wait for the parent, so never on the thread
// on which it lives. What other threads may ask says so.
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
    // All of it must outlive this object.
    struct Partners
    {
        IDTMStatus& status;
        IDTMNotification& notification;
        const IFdtInterfaceAccess& parent;
        CHartAccessSynchron& multiplexer;
        std::function<std::uint8_t()> pollingAddress; // Of the multiplexer.
        CDeviceTypeInterface& muxType;
    };

    ~CMuxKX20Communication() { ClearDeviceMap(); }

    // Each time that the communication is set. Files may be missing: names then stay empty, no multiplexer is allowed.
    void Initialize(Partners partners, const std::filesystem::path& hartDatabase,
                    const std::filesystem::path& allowedDevices, std::span<const std::uint8_t> scrambleKey);

    // Begins the end of the communication, until the next Initialize: scans, pauses and retries end at their next step,
    // and nothing connects any more. Any thread.
    void End() { m_hasEnded.Set(); }
    bool HasEnded() const { return m_hasEnded.Wait(std::chrono::milliseconds(0)); }

    void Pause(std::chrono::milliseconds length) const { Clock::Pause(length, m_hasEnded); }

    // Shows the user the text of this key, unless the communication has ended: what fails then does not matter to him.
    void SignalError(std::u16string_view textKey) const;

    // Send a command; requests and responses are hexadecimal texts. A busy device is asked again, 50 times in all, with
    // this pause. False for every other response code and for a fault on the line. Throw CBaseException without an
    // answer.
    bool SendCommand(std::uint8_t command, Text& response, std::u16string_view request,
                     std::chrono::milliseconds retryWait);
    bool SendHARTDeviceCommand(DeviceInfo& device, std::uint8_t command, Text& response, std::u16string_view request,
                               std::chrono::milliseconds retryWait);

    void EnsureSynchronConnected();           // Throws CBaseException, like the next one.
    void EnsureConnected(DeviceInfo& device); // To an instrument.
    bool EnsureAMSMode();                     // In which the multiplexer passes commands on.
    bool IsAllowedMuxConnected();
    bool IsAllowedMuxConnectedCached();                                      // Asks only until there is an answer.
    bool HasFoundForbiddenMux() const { return m_isAllowed == Allowed::No; } // By the last question.

    using IsCancelled = std::function<bool()>; // Asked again and again.

    // A restart ends the AMS mode. Whoever asks for one waits here until it is over, 5 seconds at least because it may
    // not have begun, and then sets the mode again. False after too many questions, after a minute of silence, or if he
    // cancels. In that case the multiplexer still counts as restarting, and the next one who needs it has to wait, also
    // in the next communication.
    bool AwaitRestart(
        const IsCancelled& isCancelled = [] { return false; },
        const std::function<void(int percent)>& tellProgress = [](int) {});
    void NoteRestart() { m_isRestarting = true; } // Of one that nobody waits for.
    bool IsRestarting() const { return m_isRestarting; }

    // Looks for the instruments of one loop, or of all for a negative one, and keeps what it finds. Whatever goes wrong
    // is reported, not thrown.
    void UpdateInstrumentList(const IsCancelled& isCancelled, std::int32_t loop, IProgressCallback* callback,
                              bool forceReset);
    void RebuildInstrumentList(const IsCancelled& isCancelled, std::int32_t loop, IProgressCallback* callback,
                               bool forceReset);
    void ReadModuleConfiguration();
    void ReportNonExsitedChannels(); // Instruments on channels that the model lacks.

    // The instruments in the order of their loops: one, or all for a loop that there is not. The second form is for any
    // thread, also during a scan.
    std::vector<std::shared_ptr<DeviceInfo>> GetDeviceInfos(std::int32_t loop = -1) const;
    std::vector<InstrumentIdentity> GetInstrumentIdentities() const;

    void CloseConnections() noexcept; // The instruments stay known.
    void AbortConnections() noexcept; // Ends every wait for an instrument, if the parent does not answer. Any thread.
    void ClearDeviceMap() noexcept;
    void RemoveLoop(std::int32_t loop);
    void ClearResetFlag() { m_isResetDone = false; } // The next scan begins with a restart.

private:
    using Devices = std::vector<std::shared_ptr<DeviceInfo>>;
    class Scan;

    void Identify();                                 // Unless its answer is known.
    bool AskTwice(const std::function<bool()>& ask); // The second time over a new connection, if nobody answers.
    bool SetAMSMode();                               // Throws CBaseException if it does not answer.
    std::optional<bool> HasRestarted();              // Asks once. Nothing without an answer.
    bool Send(const char16_t* here, IHartAccess& target, std::uint8_t command, Text& response,
              std::u16string_view request, std::chrono::milliseconds retryWait);
    bool GetMoreDeviceInfo(DeviceInfo& device);
    void GetNamesFromHartDB(InstrumentIdentity& device) const;
    bool HasChannel(std::int32_t loop) const;
    static void Close(const Devices& devices) noexcept;

    std::unique_ptr<Partners> m_partners; // Null before Initialize.
    mutable Event m_hasEnded{Event::Reset::Manual};
    XmlDocument m_hartDatabase;
    CAllowedMuxManager m_allowedDevices;
    enum class Allowed
    {
        Undecided,
        Yes,
        No
    } m_isAllowed = Allowed::Undecided;
    std::uint32_t m_connection = 0;               // The number of the one for which m_isAllowed holds.
    std::optional<HartLongAddress> m_multiplexer; // Whose instruments these are.
    std::atomic<bool> m_isResetDone = false;
    bool m_isRestarting = false; // Until somebody has waited for its end.

    mutable std::mutex m_mutex; // Guards the devices. Never held over a command or the end of a connection.
    std::map<std::uint8_t, std::shared_ptr<DeviceInfo>> m_devices; // By loop.
    std::shared_ptr<DeviceInfo> m_newDevice;                       // That a scan is just asking for its identity.
};
