// A multiplexer DTM under full load, with an instrument and a connected child DTM on every loop.
#pragma once

#include "peers/communication/ParentChannel.h"
#include "peers/frame/Frame.h"
#include "peers/instrument/ChildDtm.h"
#include "platform/Clock.h"

#include <vector>

constexpr std::uint8_t c_readPrimaryVariable = 3; // The command that the benchmarks send to the instruments.

class Gateway
{
public:
    explicit Gateway(int loopCount); // Simulates a KX20 for up to 32 loops, and a KX10 for 33 to 256 loops.
    ~Gateway();

    const std::vector<ComPtr<ChildDtm>>& Children() const { return m_children; }

    // Returns a child DTM that is connected directly to the multiplexer DTM's parent, not to the multiplexer DTM.
    ComPtr<ChildDtm> CreateDirectChild();
    void ClearLogs()
    {
        m_frame->TakeCalls();
        m_multiplexer.TakeExchanges();
    }

private:
    void FindInstruments();
    void AddChildren();
    void Connect(ChildDtm& child);

    const TestClock m_clock; // Skips all pauses.
    const FrameScope m_frame{FrameVersion::Fdt121};
    Multiplexer m_multiplexer;
    std::uint8_t m_multiplexerAddress = 0;
    const ComPtr<ParentChannel> m_parent; // Responds immediately.
    std::vector<ComPtr<ChildDtm>> m_children;
};

// Creates a multiplexer DTM with the system tag T1 and brings the DTM to the Configured stage.
void StartDtm(const FrameScope& frame, std::u16string_view deviceType, ComPtr<IFdtCommunication> parent);
