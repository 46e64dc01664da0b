// The multiplexer DTM at full load: every loop has an instrument, and a child DTM that is connected to it. The parent
// answers at once, and pauses take no time.
#pragma once

#include "peers/communication/ParentChannel.h"
#include "peers/frame/Frame.h"
#include "peers/instrument/ChildDtm.h"
#include "platform/Clock.h"

#include <vector>

class Gateway
{
public:
    explicit Gateway(int loops); // 32 for a KX20, 256 for a KX10.
    ~Gateway();

    const std::vector<ComPtr<ChildDtm>>& Children() const { return m_children; }
    ComPtr<ChildDtm> ChildOfTheParent(); // Connected to an instrument without a multiplexer between.
    void ForgetCalls()
    {
        m_frame->TakeCalls();
        m_plant.TakeExchanges();
    }

private:
    void FindInstruments();
    void AddChildren();
    void Connect(ChildDtm& child);

    const TestClock m_clock;
    const FrameScope m_frame{FrameVersion::Fdt121};
    Multiplexer m_plant;
    const ComPtr<ParentChannel> m_parent;
    std::vector<ComPtr<ChildDtm>> m_children;
};

// Takes a new DTM from the loading of its library to the state Configured.
void StartDtm(const FrameScope& frame, std::u16string_view deviceType, ComPtr<IFdtCommunication> parent);
