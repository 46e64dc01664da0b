// A minimal DTM that is connected to a frame and to a parent channel, with a KX20 behind the parent. The parent lives
// on the test's thread, as it usually lives on the thread of a frame. Code that waits for the parent must therefore run
// on a worker thread; see Run.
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
        access.SetCommProvider(provider);
        frame->TakeCalls();
    }
    ~ConnectedDtm() override
    {
        Run([&] { provider.Shutdown(); });
        parent->ReleaseCallbacks();
    }

    void Run(std::function<void()> work)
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
    Multiplexer plant;
    const ComPtr<ParentChannel> parent =
        MakeObject<ParentChannel>(frame->Log(), [this](auto&&... request) { return plant.Exchange(request...); });
    CCommunicationProvider provider;
    CHartAccessSynchron access;
};
