// One scan of the loops: the multiplexer is reset if need be, tells how many instruments it found, their addresses and
// their loops, and then each instrument is asked for its identity.
#pragma once

#include "core/IProgressCallback.h"
#include "core/MuxKX20Communication.h"

class CBinaryData;

class CMuxKX20Communication::Scan
{
public:
    Scan(CMuxKX20Communication& communication, const IsCancelled& isCancelled, std::int32_t loop,
         IProgressCallback* callback)
        : m_mux(communication),
          m_isCancelled(isCancelled),
          m_loop(loop),
          m_callback(callback)
    {
    }

    void Run(bool forceReset) noexcept; // Reports failures.

private:
    struct Cancelled
    {
    };

    void RunSteps(bool forceReset);
    void PrepareMultiplexer();
    void Reset();
    void AwaitRestart();
    int ReadCount();
    void ReadAddresses();
    void ReadLoops();
    void TakeLoops(const CBinaryData& response);
    void SetNewDevice(std::shared_ptr<DeviceInfo> device);
    void TakeInstrument(const std::shared_ptr<DeviceInfo>& device);

    Text Send(std::uint8_t command, std::u16string_view request, std::chrono::milliseconds retryWait);
    bool MustEnd() const { return m_isCancelled() || m_mux.HasEnded(); }
    void StopIfCancelled() const;
    bool ScansAll() const { return m_loop < 0; }

    void NotifyProgress(int percent) const;
    void NotifyCancelled() const;
    void NotifyResult(bool hasSucceeded, std::u16string_view textKey) const;

    CMuxKX20Communication& m_mux;
    const IsCancelled& m_isCancelled;
    const std::int32_t m_loop;
    IProgressCallback* const m_callback;
    int m_count = 0;    // How many the multiplexer announced.
    Devices m_unplaced; // Whose loops are not known yet.
};
