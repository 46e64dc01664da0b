// Finds the instruments that are connected to the multiplexer.
#pragma once

#include "core/IProgressCallback.h"
#include "core/MuxKX20Communication.h"

class CBinaryData;

// One object serves one scan, because the addresses collected by Run are not cleared at its start.
// It keeps references to the communication object and to `isCancelled`, so both must outlive it.
class CMuxKX20Communication::Scan
{
public:
    Scan(CMuxKX20Communication& communication, const IsCancelled& isCancelled, std::int32_t loop,
         IProgressCallback* callback)
        : m_communication(communication),
          m_isCancelled(isCancelled),
          m_loopToScan(loop),
          m_callback(callback)
    {
    }

    void Run(bool forceReset) noexcept; // Reports errors to the user and to the callback.

private:
    // Has no base class, so that Run can tell a cancellation from an error by its type.
    struct CancelledException
    {
    };

    void RunSteps(bool forceReset);
    void PrepareMultiplexer();
    void RestartMultiplexer();
    void WaitForRestart();
    int ReadInstrumentCount();
    void ReadInstrumentAddresses();
    void ReadInstrumentLoops();
    void AddInstrumentsFromResponse(const CBinaryData& response);
    void SetDeviceBeingIdentified(std::shared_ptr<DeviceInfo> device);
    void AddInstrument(const std::shared_ptr<DeviceInfo>& device); // Also reads the instrument's identity.

    Text Send(std::uint8_t command, std::u16string_view request, std::chrono::milliseconds retryWait);
    // A shutdown stops the scan in the same way as a cancellation by the user.
    bool MustStop() const { return m_isCancelled() || m_communication.IsShuttingDown(); }
    void ThrowIfCancelled() const;
    // A negative loop means all loops. Zero is a real loop number and limits the scan to that
    // loop.
    bool IsFullScan() const { return m_loopToScan < 0; }

    void NotifyProgress(int percent) const;
    void NotifyCancelled() const;
    void NotifyResult(bool hasSucceeded, std::u16string_view textKey) const;

    CMuxKX20Communication& m_communication;
    const IsCancelled& m_isCancelled;
    const std::int32_t m_loopToScan;
    IProgressCallback* const m_callback;
    int m_expectedInstrumentCount = 0; // As reported by the multiplexer.
    // Filled by ReadInstrumentAddresses and emptied entry by entry as the loops become known.
    Devices m_devicesWithUnknownLoop;
};
