// A test fixture with a minimal DTM, which is connected to a frame and to a parent channel. Through the parent, the DTM
// reaches a simulated KX20.
//
// The parent runs on the test's thread, as a real parent usually runs on the frame's thread. Code that waits for the
// parent must therefore run on another thread; see RunOnWorker().
#pragma once

#include "framework/communication/CommunicationProvider.h"
#include "framework/communication/HartAccessSynchron.h"
#include "peers/communication/ParentChannel.h"
#include "platform/Clock.h"
#include "platform/Thread.h"
#include "tests/framework/TestDtm.h"

class ConnectedDtm : public DtmTest
{
protected:
    ConnectedDtm()
    {
        frame->GetEntry(u"T1").communication = parent;
        frame->AdvanceDtm(u"T1", DtmStage::CommunicationSet);
        provider.Initialize(dtm->GetDtm().GetStatus(), dtm->GetDtm().GetInterfaceAccess());
        hartAccess.SetCommProvider(provider);
        frame->TakeCalls();
    }
    ~ConnectedDtm() override
    {
        RunOnWorker([&] { provider.Shutdown(); });
        parent->ReleaseCallbacks();
    }

    // Runs `work` on a new thread and waits until it has ended. In the meantime, the test's thread serves calls.
    void RunOnWorker(std::function<void()> work)
    {
        const Thread worker([work = std::move(work)] {
            const ApartmentScope apartment;
            work();
        });
        WaitForObjectPumpingMessages(worker.GetEndedEvent());
    }

    const TestClock clock;
    const FrameScope frame{FrameVersion::Fdt121};
    const ComPtr<TestDtm> dtm = AddDtm(frame, DtmStage::Configured);
    Multiplexer plant; // The simulated multiplexer and its instruments.
    const ComPtr<ParentChannel> parent =
        MakeObject<ParentChannel>(frame->Log(), [this](auto&&... request) { return plant.Exchange(request...); });
    CCommunicationProvider provider;
    CHartAccessSynchron hartAccess;
};
