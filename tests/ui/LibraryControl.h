// A user interface that is created from its library, with a small DTM of the test.
#pragma once

#include "platform/ClassRegistry.h"
#include "platform/Library.h"
#include "tests/ui/ControlTest.h"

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
        const HRESULT result = control.As<IDtmActiveXControl>()->Init(Bstr(u"window 1").Get(),
                                                                      Bstr(c_functionCall).Get(), dtm.Get(), &isOpen);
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

    // Opens the control repeatedly. Each time, the frame closes or deletes it one DTM call later, until the control
    // needs fewer calls than that to open.
    template <typename Dtm>
    void CloseInEachCall(std::u16string_view library, std::u16string_view progId, const ComPtr<Dtm>& dtm)
    {
        EXPECT_EQ(RegisterLibrary(library, LIBRARY_FOLDER), S_OK);
        for (const bool isClosed : {true, false})
            for (int last = 1, calls = last; calls >= last; ++last) {
                control = ClassRegistry::Create(progId);
                Embed(control.As<IControlWindow>());
                const auto user = control.As<IDtmActiveXControl>();
                VARIANT_BOOL answer = VARIANT_FALSE;
                calls = 0;
                dtm->onCall = [&] {
                    if (++calls != last) return;
                    if (isClosed) user->PrepareToRelease(&answer);
                    EXPECT_EQ(answer, ToVariantBool(isClosed));
                    delete widget;
                };
                VARIANT_BOOL ignored = VARIANT_FALSE;
                user->Init(Bstr(u"window 1").Get(), Bstr(c_functionCall).Get(), dtm.Get(), &ignored);
                dtm->onCall = [] {};
                delete widget;
                control = nullptr;
                EXPECT_TRUE(QTest::qWaitFor([&] { return !dtm->HasControls() && !dtm->IsLocked(); })) << last;
            }
    }

    ComPtr<IUnknown> control;
};
