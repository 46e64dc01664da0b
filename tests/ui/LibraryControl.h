// Loads a user interface from its shared library and connects it to a DTM that the test provides.
#pragma once

#include "platform/ClassRegistry.h"
#include "platform/Library.h"
#include "platform/MessageLoop.h"
#include "tests/ui/ControlTest.h"

// Takes a user interface through its whole life for a test: it registers the library, creates the
// control, embeds it in a window, initialises it with the DTM, and later asks it to release and
// deletes the window. Open() and Close() are the two halves of the ordinary path and share
// `control`, so Close() needs an earlier Open(). CloseDuringEachDtmCall() runs complete lifetimes
// by itself and leaves `control` null.
class LibraryControl : public WindowTest, public TestFrame
{
protected:
    HRESULT Open(std::u16string_view library, std::u16string_view progId, const ComPtr<IDtm>& dtm)
    {
        EXPECT_EQ(RegisterLibrary(library, LIBRARY_FOLDER), S_OK);
        control = ClassRegistry::Create(progId);
        Embed(control.As<IControlWindow>());
        Resize(widget->sizeHint().width(), widget->sizeHint().height());
        Show();
        VARIANT_BOOL isOpen = VARIANT_FALSE;
        const HRESULT result = control.As<IDtmActiveXControl>()->Init(
            Bstr(u"window 1").Get(), Bstr(c_onlineFunctionCall).Get(), dtm.Get(), &isOpen);
        // The flag and the HRESULT must agree, also when a test expects Init() to fail.
        EXPECT_EQ(isOpen == VARIANT_TRUE, Succeeded(result));
        return result;
    }
    void Close()
    {
        VARIANT_BOOL answer = VARIANT_FALSE;
        EXPECT_EQ(control.As<IDtmActiveXControl>()->PrepareToRelease(&answer), S_OK);
        EXPECT_EQ(answer, VARIANT_TRUE);
        delete widget;
        control = nullptr;
    }

    // Opens a control repeatedly, and closes it during a different call to the DTM each time.
    template <typename Dtm>
    void CloseDuringEachDtmCall(std::u16string_view library, std::u16string_view progId, const ComPtr<Dtm>& dtm)
    {
        EXPECT_EQ(RegisterLibrary(library, LIBRARY_FOLDER), S_OK);
        // Each round closes one call later, until a round never reaches its closing call. If
        // Init() makes 3 calls, rounds 1 to 3 close during a call; round 4 still counts 3 and is
        // the last, because 5 <= 4 fails.
        for (const bool callsPrepareToRelease : {true, false})
            for (const bool handlesMessages : {true, false}) // The frame may do this before the DTM's call returns.
                for (int closingCall = 1, calls = 0; closingCall <= calls + 1; ++closingCall) {
                    control = ClassRegistry::Create(progId);
                    Embed(control.As<IControlWindow>());
                    const auto userInterface = control.As<IDtmActiveXControl>();
                    VARIANT_BOOL answer = VARIANT_FALSE;
                    calls = 0;
                    dtm->onCall = [&] {
                        if (++calls != closingCall) return;
                        if (callsPrepareToRelease) userInterface->PrepareToRelease(&answer);
                        // Without PrepareToRelease() the answer keeps its initial VARIANT_FALSE,
                        // so one check serves both cases.
                        EXPECT_EQ(answer, ToVariantBool(callsPrepareToRelease));
                        delete widget;
                        if (handlesMessages) MessageLoop::DispatchPendingMessages();
                    };
                    VARIANT_BOOL ignored = VARIANT_FALSE;
                    userInterface->Init(Bstr(u"window 1").Get(), Bstr(c_onlineFunctionCall).Get(), dtm.Get(), &ignored);
                    // The callback captures locals of this round by reference, so it is replaced
                    // before they go out of scope.
                    dtm->onCall = [] {};
                    delete widget;
                    control = nullptr;
                    EXPECT_TRUE(QTest::qWaitFor([&] { return !dtm->HasOpenControls() && !dtm->IsDataSetLocked(); }))
                        << closingCall;
                }
    }

    ComPtr<IUnknown> control;
};
