#include "tests/framework/TestDtm.h"

#include "framework/data/PersistenceManager.h"
#include "platform/Apartment.h"
#include "platform/MessageLoop.h"
#include "platform/Thread.h"

using DTMBaseServices = DtmTest;

TEST_F(DTMBaseServices, ReturnItemsAndTranslatedTexts)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame);
    IDTMBaseServices& services = *object.Get();
    const Bstr name(u"Manufacturer");

    EXPECT_EQ(CallForBool(services, &IDTMBaseServices::SetItem, name.Get(), Variant(u"Zorvik").Get()), VARIANT_TRUE);
    Variant value;
    EXPECT_EQ(services.GetItem(name.Get(), value.Out()), S_OK);
    EXPECT_EQ(VariantToText(value.Get()), u"Zorvik");
    EXPECT_EQ(services.GetItem(Bstr(u"Color").Get(), value.Out()), S_OK);
    EXPECT_TRUE(value.IsEmpty());
    EXPECT_EQ(CallForText(services, &IDTMBaseServices::GetTranslatedText, name.Get()), u"##Manufacturer");

    // A failed call must set the COM error information, which user interfaces can show.
    Bstr information;
    EXPECT_EQ(services.GetDTMInfo(information.Out()), MakeResult(0x80040210));
    EXPECT_EQ(TakeErrorInfo()->description, u"Class is not initialized");
    EXPECT_EQ(information.View(), u"<DTMInfo/>"); // Empty, because the DTM has no device type yet.
    EXPECT_EQ(CallForBool(services, &IDTMBaseServices::SetItem, BSTR{}, VARIANT{}), MakeResult(0x80040227));
    EXPECT_EQ(TakeErrorInfo()->description, u"Invalid function argument");
}

TEST_F(DTMBaseServices, ShareOneDataSetLockBetweenControls)
{
    const FrameScope frame(FrameVersion::Fdt121);
    // Keeps notifications out of the frame's call log.
    frame->RemoveInterface<IDtmEvents>();
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    IDTMBaseServices& services = *object.Get();
    const auto open = [&](const char16_t* invokeId, VARIANT_BOOL lock) {
        const ComPtr<WindowlessControl> control =
            MakeObject<WindowlessControl>(frame->Log(), u"House.Window", invokeId);
        return CallForBool(services, &IDTMBaseServices::RegisterActiveXControl, Bstr(u"House.Window").Get(),
                           Bstr(invokeId).Get(), control.As<IDispatch>().Get(), lock);
    };
    const auto close = [&](const char16_t* invokeId, VARIANT_BOOL unlock) {
        return CallForBool(services, &IDTMBaseServices::UnregisterActiveXControl, Bstr(invokeId).Get(), unlock);
    };
    EXPECT_EQ(open(u"u1", 1), VARIANT_TRUE); // Does not lock the data set, because 1 is not VARIANT_TRUE.
    EXPECT_EQ(frame->TakeCalls(), u"");
    EXPECT_EQ(open(u"u2", VARIANT_TRUE), VARIANT_TRUE);
    EXPECT_EQ(open(u"u3", VARIANT_TRUE), VARIANT_TRUE);
    EXPECT_EQ(close(u"u1", 1), VARIANT_TRUE);
    EXPECT_EQ(close(u"u2", VARIANT_TRUE), VARIANT_TRUE);
    EXPECT_EQ(frame->TakeCalls(), u"LockDataSet(T1)\n");
    EXPECT_EQ(close(u"u3", VARIANT_TRUE), VARIANT_TRUE);
    EXPECT_EQ(frame->TakeCalls(), u"SaveRequest(T1)\nUnlockDataSet(T1)\n");
}

// While the frame handles a call from the DTM, a queued message may release the DTM. The DTM must survive until the
// call returns.
TEST_F(DTMBaseServices, SurviveTheReleaseOfTheDtmDuringACall)
{
    const FrameScope frame(FrameVersion::Fdt12);
    ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    const std::weak_ptr<bool> lifetime = object->GetDtm().lifetime;
    EXPECT_EQ(CallForBool<IDtm>(*object, &IDtm::PrepareToRelease), VARIANT_TRUE);
    frame->TakeCalls();
    frame->SetResult(u"LockDataSet", [] {
        MessageLoop::DispatchPendingMessages();
        return Variant(true);
    });
    EXPECT_EQ(CallForBool<IDTMBaseServices>(*object, &IDTMBaseServices::LockDataSet), VARIANT_TRUE);
    EXPECT_EQ(frame->TakeCalls(), u"LockDataSet(T1)\nOnPreparedToRelease(T1)\n");
    object = nullptr;
    frame->DiscardDtm(u"T1");
    EXPECT_TRUE(lifetime.expired());
}

// A user interface requests a lock while the frame application is still handling a lock request from a worker thread.
// Waiting for the first request would cause a deadlock, so the DTM must reject the second request.
TEST_F(DTMBaseServices, RejectALockWhileAnotherLockIsRequested)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    CPersistenceManager& manager = object->GetDtm().GetPersistenceManager();
    bool isFirst = true;
    frame->SetResult(u"LockDataSet", [&] {
        if (std::exchange(isFirst, false)) {
            const auto start = std::chrono::steady_clock::now();
            EXPECT_EQ(CallForBool<IDTMBaseServices>(*object, &IDTMBaseServices::LockDataSet), VARIANT_FALSE);
            EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(3));
        }
        return Variant(frame->GetEntry(u"T1").isDataSetLocked = true);
    });
    Thread worker([&] {
        const ApartmentScope apartment;
        EXPECT_TRUE(manager.LockDataSet());
        EXPECT_TRUE(manager.UnlockDataSet());
    });
    WaitForObjectPumpingMessages(worker.GetEndedEvent());
    EXPECT_FALSE(manager.IsLocked());
    EXPECT_FALSE(frame->GetEntry(u"T1").isDataSetLocked);
}
