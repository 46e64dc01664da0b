/*
 * These tests check the simulated frame that other tests use to host a DTM. Most of them add a
 * MinimalDtm under a system tag, advance it through its stages and compare the frame's call log
 * with the expected text. TakeCalls() returns the calls logged since it was last called, so each
 * comparison covers only the steps in between, and a bare TakeCalls() discards the setup. The log
 * holds calls in both directions: those with the prefix "dtm." reach the DTM, and those without a
 * prefix reach the frame.
 */
#include "peers/frame/Frame.h"

#include "tests/peers/MinimalDtm.h"

#include "platform/Xml.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace {

// The system tags of a DTM and its child, and the path of the channel that connects them.
const Bstr T1(u"T1");
const Bstr C1(u"C1");
// The part before the slash is the system tag of the parent.
const Bstr c_channelPath(u"T1/Channel_001");

// Returns the frame's `Interface`, or null if the frame does not implement it.
template <typename Interface>
ComPtr<Interface> As(const FrameScope& frame)
{
    return ComPtr<IFdtContainer>(frame.Get()).As<Interface>();
}

// Calls a method whose last parameter receives a VARIANT_BOOL. Returns that value, or the HRESULT if the call fails.
template <typename Interface, typename... Parameters>
std::int32_t ResultOf(Interface& peer, HRESULT (Interface::*method)(Parameters...), auto... arguments)
{
    // A call that succeeds without writing its result counts as VARIANT_FALSE. VARIANT_TRUE is -1
    // and VARIANT_FALSE is 0, so neither can be confused with error codes such as E_FAIL.
    VARIANT_BOOL value = VARIANT_FALSE;
    const HRESULT result = (peer.*method)(arguments..., &value);
    return Failed(result) ? result : value;
}

} // namespace

TEST(Frame, StartsAndShutsDownADtm)
{
    const FrameScope frame(FrameVersion::Fdt121);
    frame->AddDtm({.systemTag = u"T1", .dtm = MakeObject<MinimalDtm>(frame->Log())->Identity()});
    frame->AdvanceDtm(u"T1", DtmStage::ConnectedToFrame);
    // Continues from the stage reached above. The calls of the earlier stage must not be repeated.
    frame->AdvanceDtm(u"T1", DtmStage::CommunicationSet);
    // InitNew appears twice because two interfaces have a method of that name: the one without
    // arguments prepares an empty data set, and the other receives the device type.
    EXPECT_EQ(frame->TakeCalls(),
              u"dtm.InitNew()\n"
              u"dtm.Environment2(T1, )\n"
              u"dtm.InitNew(<fdt:DtmDeviceType xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">"
              u"<fdt:VersionInformation name=\"Zorvik KX20 Multiplexer\"/></fdt:DtmDeviceType>)\n"
              u"dtm.Config(<FDT xmlns=\"x-schema:FDTUserInformationSchema.xml\" userLevel=\"operator\"/>)\n"
              u"dtm.SetCommunication()\n");

    // Shutting down takes two rounds. In each, the frame asks the DTM to prepare, waits for its
    // event, and only then releases it. The last line, dtm.End(), is logged when the DTM object is
    // destroyed, so it also shows that the frame kept no reference.
    frame->ShutDownDtm(u"T1");
    EXPECT_EQ(frame->TakeCalls(), u"dtm.PrepareToReleaseCommunication()\n"
                                  u"OnPreparedToReleaseCommunication(T1)\n"
                                  u"dtm.ReleaseCommunication()\n"
                                  u"dtm.PrepareToRelease()\n"
                                  u"OnPreparedToRelease(T1)\n"
                                  u"dtm.End()\n");
}

TEST(Frame, StopsStartingADtmThatRejectsACall)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<MinimalDtm> dtm = MakeObject<MinimalDtm>(frame->Log());
    frame->AddDtm({.systemTag = u"T1", .dtm = dtm->Identity()});
    // Config now returns VARIANT_FALSE, although the call itself still succeeds. The frame must
    // treat this as a refusal.
    dtm->SetResult(u"Config", false);
    EXPECT_THROW(frame->AdvanceDtm(u"T1", DtmStage::CommunicationSet), std::runtime_error);
    // The DTM stays at the last stage it completed, not at the one that was requested.
    EXPECT_EQ(frame->GetEntry(u"T1").stage, DtmStage::Running);
}

TEST(Frame, SavesAndLoadsTheDataSet)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<MinimalDtm> dtm = MakeObject<MinimalDtm>(frame->Log());
    frame->AddDtm({.systemTag = u"T1", .dtm = dtm->Identity()});
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    frame->TakeCalls();

    // A DTM may save its data set on a worker thread. The frame must still receive the calls on its own thread.
    std::vector<std::int32_t> results;
    dtm->CallFrameFromWorker<IFdtContainer>([&](IFdtContainer& container) {
        // Locks and unlocks twice. The second lock is refused because the data set is already
        // locked, even though the same DTM asks, and the second unlock is refused because nothing
        // is locked any more.
        for (const auto method : {&IFdtContainer::LockDataSet, &IFdtContainer::LockDataSet, &IFdtContainer::SaveRequest,
                                  &IFdtContainer::UnlockDataSet, &IFdtContainer::UnlockDataSet})
            results.push_back(ResultOf(container, method, T1.Get()));
        // This call comes last on purpose. Once the frame has logged it, the worker has stored all
        // five results, so the test thread can read them.
        ComPtr<IFdtContainer>(&container).As<IDtmEvents>()->OnParameterChanged(T1.Get(), nullptr);
    });
    // The name is matched by its beginning, since the logged call continues with a second
    // argument. The thread id shows that the call reached the test's thread and not the worker.
    EXPECT_EQ(frame->WaitForCall(u"OnParameterChanged(T1").threadId, Thread::CurrentId());
    EXPECT_EQ(results,
              std::vector<std::int32_t>({VARIANT_TRUE, VARIANT_FALSE, VARIANT_TRUE, VARIANT_TRUE, VARIANT_FALSE}));
    // dtm.Save(1) directly follows SaveRequest(T1): the frame calls back into the DTM while the
    // worker still waits for its answer.
    EXPECT_EQ(frame->TakeCalls(), u"LockDataSet(T1)\nLockDataSet(T1)\nSaveRequest(T1)\ndtm.Save(1)\n"
                                  u"UnlockDataSet(T1)\nUnlockDataSet(T1)\nOnParameterChanged(T1, )\n");

    // Discarding removes the DTM object but keeps its entry and the saved data set. No dtm.End()
    // is logged, because the local variable still holds the old object.
    frame->DiscardDtm(u"T1");
    frame->GetEntry(u"T1").dtm = MakeObject<MinimalDtm>(frame->Log())->Identity();
    frame->AdvanceDtm(u"T1", DtmStage::Running);
    // With a saved data set, the frame calls Load instead of InitNew. The text is what
    // MinimalDtm::Save wrote.
    EXPECT_EQ(frame->TakeCalls(), u"dtm.Load(data)\ndtm.Environment2(T1, )\n");
}

TEST(Frame, ReturnsTheConfiguredResults)
{
    const FrameScope frame(FrameVersion::Fdt121);
    // No DTM object is needed, since these calls only use the entry.
    frame->AddDtm({.systemTag = u"T1"});
    const auto lock = [&] { return ResultOf<IFdtContainer>(*frame.Get(), &IFdtContainer::LockDataSet, T1.Get()); };

    EXPECT_EQ(lock(), VARIANT_TRUE);
    // A configured result takes priority over the frame's own state and stays in force for later
    // calls until it is replaced.
    frame->SetResult(u"LockDataSet", false);
    EXPECT_EQ(lock(), VARIANT_FALSE);
    // The number is passed on unchanged. It is true in C++ but differs from VARIANT_TRUE, so a
    // test can present it to a DTM that compares the two.
    frame->SetResult(u"LockDataSet", 1);
    EXPECT_EQ(lock(), 1);
    frame->SetError(u"LockDataSet", E_OUTOFMEMORY);
    EXPECT_EQ(lock(), E_OUTOFMEMORY);

    // Unless the test sets another result, the frame behaves as if the user had clicked the default button.
    const Bstr question(u"<FDT><FDTUserMessage messageDefault='buttonYes'/></FDT>");
    Bstr value;
    As<IFdtDialog>(frame)->UserDialog(T1.Get(), question.Get(), value.Out());
    EXPECT_EQ(LoadXml(value).document.SelectOne(u"//@resultMessage").Value(), u"buttonYes");
    // A configured answer is returned as it stands, without regard to the question.
    frame->SetResult(u"UserDialog", u"<FDT/>");
    As<IFdtDialog>(frame)->UserDialog(T1.Get(), question.Get(), value.Out());
    EXPECT_EQ(value.View(), u"<FDT/>");

    EXPECT_TRUE(As<IFdtTopology>(frame));
    // Imitates a frame that lacks an optional interface: queries for it now give null.
    frame->RemoveInterface<IFdtTopology>();
    EXPECT_FALSE(As<IFdtTopology>(frame));
}

TEST(Frame, UsesOnlyFdt12InterfacesInFdt12Mode)
{
    const FrameScope frame(FrameVersion::Fdt12);
    frame->AddDtm({.systemTag = u"T1", .dtm = MakeObject<MinimalDtm>(frame->Log())->Identity()});
    frame->AdvanceDtm(u"T1", DtmStage::ConnectedToFrame);
    // In this mode the frame calls Environment, which has no version argument, in place of
    // Environment2.
    EXPECT_EQ(frame->TakeCalls(), u"dtm.InitNew()\ndtm.Environment(T1)\n");
    EXPECT_FALSE(As<IDtmEvents2>(frame));

    Bstr schemas;
    As<IFdtContainer>(frame)->GetXMLSchemaPath(schemas.Out());
    EXPECT_EQ(ToUtf8(schemas), FDT_1_2_SCHEMAS);
}

TEST(Frame, OpensAndClosesControls)
{
    const FrameScope frame(FrameVersion::Fdt121);
    ComPtr<MinimalDtm> dtm = MakeObject<MinimalDtm>(frame->Log());
    frame->AddDtm({.systemTag = u"T1", .dtm = dtm->Identity()});
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    frame->TakeCalls();

    const Bstr u1(u"u1");
    frame->OpenControl(u"T1", u"House.Window", u"u1");
    // Uses the control that the frame handed to the DTM. Its calls are logged under the invoke id,
    // here u1.
    dtm->Control().As<IUpdateUI>()->UpdateUI(7, Variant(u"<e/>"));
    EXPECT_EQ(ResultOf(*As<IFdtActiveX>(frame), &IFdtActiveX::CloseActiveXControlRequest, u1.Get()), VARIANT_TRUE);
    // The control is already closed, so the request is refused and the DTM gets no second
    // UnregisterActiveXControl.
    EXPECT_EQ(ResultOf(*As<IFdtActiveX>(frame), &IFdtActiveX::CloseActiveXControlRequest, u1.Get()), VARIANT_FALSE);
    EXPECT_EQ(frame->TakeCalls(), u"dtm.RegisterActiveXControl(House.Window, u1, 0)\n"
                                  u"u1.UpdateUI(7, <e/>)\n"
                                  u"CloseActiveXControlRequest(u1)\n"
                                  u"dtm.UnregisterActiveXControl(u1, 0)\n"
                                  u"CloseActiveXControlRequest(u1)\n");

    // The DTM and its user interface hold references to each other. Discarding the DTM must still release both.
    EXPECT_EQ(ResultOf(*As<IFdtActiveX>(frame), &IFdtActiveX::OpenActiveXControlRequest, T1.Get(), C1.Get()),
              VARIANT_TRUE);
    // Gives up the test's own reference. Otherwise the DTM would survive DiscardDtm and dtm.End()
    // could not appear.
    dtm = nullptr;
    frame->TakeCalls();
    frame->DiscardDtm(u"T1");
    // The id "opened 1" comes from the frame, because the DTM asked for this control without
    // naming one.
    EXPECT_EQ(frame->TakeCalls(), u"dtm.UnregisterActiveXControl(opened 1, 0)\ndtm.End()\n");
}

TEST(Frame, GivesDtmsAccessToTheirChildren)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<IFdtTopology> topology = As<IFdtTopology>(frame);
    frame->AddDtm({.systemTag = u"T1"});
    frame->AddDtm({.systemTag = u"C2",
                   .dtm = MakeObject<MinimalDtm>(frame->Log())->Identity(),
                   .channelPath = u"T1/Channel_001"});

    Bstr value;
    EXPECT_EQ(topology->CreateChild(C1.Get(), c_channelPath.Get(), value.Out()), S_OK);
    EXPECT_EQ(topology->GetChildren(T1.Get(), c_channelPath.Get(), value.Out()), S_OK);
    // C1 is listed first although C2 was added earlier, so the list does not follow the order of
    // creation.
    EXPECT_EQ(value.View(), u"<FDT><DtmSystemTag systemTag='C1'/><DtmSystemTag systemTag='C2'/></FDT>");

    const Bstr C2(u"C2");
    ComPtr<IUnknown> child;
    EXPECT_EQ(topology->GetDtm(C1.Get(), child.Out()), E_FAIL); // C1 is in the topology, but has no DTM object.
    EXPECT_EQ(topology->GetDtm(C2.Get(), child.Out()), S_OK);
    EXPECT_TRUE(child.As<IDtm>());
    // Only the successful GetDtm counts. The failed request for C1 leaves nothing to release.
    EXPECT_EQ(frame->CountUnreleasedReferences(), 1);
    // A child cannot be deleted while a DTM obtained through GetDtm has not been released.
    EXPECT_EQ(ResultOf(*topology, &IFdtTopology::DeleteChild, C2.Get(), c_channelPath.Get()), VARIANT_FALSE);
    // ReleaseDtm lowers the frame's own count, although the variable child still holds its COM
    // reference. Each GetDtm allows one release, so the next one is refused.
    EXPECT_EQ(ResultOf(*topology, &IFdtTopology::ReleaseDtm, C2.Get()), VARIANT_TRUE);
    EXPECT_EQ(ResultOf(*topology, &IFdtTopology::ReleaseDtm, C2.Get()), VARIANT_FALSE);
    EXPECT_EQ(frame->CountUnreleasedReferences(), 0);
    EXPECT_EQ(ResultOf(*topology, &IFdtTopology::DeleteChild, C2.Get(), c_channelPath.Get()), VARIANT_TRUE);
}
