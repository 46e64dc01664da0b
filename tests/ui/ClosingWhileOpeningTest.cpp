// Tests that the frame can close a user interface that is still opening.
#include "tests/ui/LibraryControl.h"
#include "tests/ui/OnlineControl.h"
#include "tests/ui/OnlinePages.h"

// Each call to the DTM may notify the frame, which may close the user interface before the call returns.
TEST_F(LibraryControl, CanBeClosedDuringEachCallToTheDtmWhileOpening)
{
    constexpr std::pair<std::u16string_view, std::u16string_view> c_controls[] = {
        {u"Onskor.so", c_onlineControlProgId},
        {u"Pimbra.so", c_instrumentListControlProgId},
        {u"Quenlo.so", c_configurationControlProgId},
        {u"Beltaro.so", c_aboutControlProgId}};
    const ComPtr<OnlineDtm> dtm = MakeObject<OnlineDtm>();
    dtm->eventLogType = 1;
    for (const Text check : {u"0", u"1"}) {
        dtm->items[u"IsIdentityCheckNeeded"] = Variant(check);
        for (const auto& [library, progId] : c_controls)
            CloseDuringEachDtmCall(library, progId, dtm);
    }
}

// The control reads the address again whenever it is shown.
TEST_F(LibraryControl, CanBeClosedDuringACallToTheDtmAfterItIsShownAgain)
{
    const ComPtr<OnlineDtm> dtm = MakeObject<OnlineDtm>();
    ASSERT_EQ(Open(u"Quenlo.so", c_configurationControlProgId, dtm), S_OK);
    widget->hide();
    dtm->onCall = [&] { delete widget; };
    widget->show();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !dtm->HasOpenControls(); }));
    dtm->onCall = [] {};
}

// The data set is locked while the window is open. The lock must not outlive the window.
TEST_F(OnlinePages, UnlockTheDataSetIfClosedWhileOpening)
{
    GoOnline();
    const ComPtr<IUnknown> control = ClassRegistry::Create(c_onlineControlProgId);
    Embed(control.As<IControlWindow>());
    frame->TakeCalls();
    frame->SetCallListener([&](const PeerCall& call) {
        if (call.method != u"OnFunctionChanged" || !widget) return;
        VARIANT_BOOL isClosed = VARIANT_FALSE;
        EXPECT_EQ(control.As<IDtmActiveXControl>()->PrepareToRelease(&isClosed), S_OK);
        EXPECT_EQ(isClosed, VARIANT_TRUE);
        delete widget;
    });
    EXPECT_ANY_THROW(
        frame->OpenControl(u"T1", control.As<IDtmActiveXControl>(), u"window 1", Text(c_onlineFunctionCall)));
    EXPECT_FALSE(widget);
    const Text calls = frame->TakeCalls();
    EXPECT_EQ(Count(calls, u"\nLockDataSet"), Count(calls, u"\nUnlockDataSet")) << ToUtf8(calls);
    frame->SetCallListener([](const PeerCall&) {});
}
