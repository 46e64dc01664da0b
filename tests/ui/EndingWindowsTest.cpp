// User interfaces that go before they have opened. The frame hears of them while they ask their DTM, and may change its
// mind.
#include "tests/ui/LibraryControl.h"
#include "tests/ui/OnlineControl.h"
#include "tests/ui/OnlinePages.h"

TEST_F(LibraryControl, MayGoInEachCallWhileItOpens)
{
    constexpr std::pair<std::u16string_view, std::u16string_view> c_controls[] = {
        {u"Onskor.so", c_onlineControl},
        {u"Pimbra.so", c_instrumentListControl},
        {u"Quenlo.so", c_configurationControl},
        {u"Beltaro.so", c_aboutControl}};
    const ComPtr<OnlineDtm> dtm = MakeObject<OnlineDtm>();
    dtm->eventLogType = 1;
    for (const Text check : {u"0", u"1"}) {
        dtm->items[u"IsIdentityCheckNeeded"] = Variant(check);
        for (const auto& [library, progId] : c_controls)
            EndInEachCall(library, progId, dtm);
    }
}

// Its data set is not locked for a window that has gone.
TEST_F(OnlinePages, MayBeClosedWhenTheFrameHearsOfThem)
{
    GoOnline();
    const ComPtr<IUnknown> control = ClassRegistry::Create(c_onlineControl);
    Embed(control.As<IControlWindow>());
    frame->TakeCalls();
    frame->Listen([&](const PeerCall& call) {
        if (call.method != u"OnFunctionChanged" || !widget) return;
        VARIANT_BOOL isClosed = VARIANT_FALSE;
        EXPECT_EQ(control.As<IDtmActiveXControl>()->PrepareToRelease(&isClosed), S_OK);
        EXPECT_EQ(isClosed, VARIANT_TRUE);
        delete widget;
    });
    EXPECT_ANY_THROW(frame->OpenControl(u"T1", control.As<IDtmActiveXControl>(), u"window 1", Text(c_functionCall)));
    EXPECT_FALSE(widget);
    const Text calls = frame->TakeCalls();
    EXPECT_EQ(Count(calls, u"\nLockDataSet"), Count(calls, u"\nUnlockDataSet")) << ToUtf8(calls);
    frame->Listen([](const PeerCall&) {});
}
