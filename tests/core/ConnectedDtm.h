// A test fixture with a minimal DTM, which communicates with a simulated KX20 multiplexer through a parent channel.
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
        communicationProvider.Initialize(dtm->GetDtm().GetStatus(), dtm->GetDtm().GetInterfaceAccess());
        hartAccess.SetCommProvider(communicationProvider);
        frame->TakeCalls();
    }
    ~ConnectedDtm() override
    {
        RunOnWorker([&] { communicationProvider.Shutdown(); });
        parent->ReleaseDtmReferences();
    }

    // Runs code that waits for the parent DTM. The parent runs on the test's thread, so `work` needs its own thread.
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
    CCommunicationProvider communicationProvider;
    CHartAccessSynchron hartAccess;
};
