// The online user interface as a frame gets it: a library, found by its name.
#include "fdt/IParameterAccess.h"
#include "platform/ClassRegistry.h"
#include "platform/Library.h"
#include "tests/ui/ControlTest.h"

#include <QLabel>
#include <QPushButton>

namespace {

// Has one parameter on one page.
class ValueDtm final : public SmallDtm<IParameterAccess>
{
public:
    ValueDtm()
    {
        for (const char16_t* check : {u"IsIdentityCheckNeeded", u"IsConsistencyUploadNeeded"})
            items[check] = Variant(u"0");
    }

    Text value = u"3";
    Text error; // The answer to the next value.

private:
    HRESULT GetLayoutDescription(BSTR, std::int32_t, BSTR* layout) override
    {
        return Answer(u"<L><NavigationArea><Entry label='Line' assignedApplicationViewId='9'/></NavigationArea></L>",
                      layout);
    }
    HRESULT GetViewLayoutDescription(BSTR, std::int32_t, std::int32_t viewId, BSTR* layout) override
    {
        return Answer(u"<L><ApplicationArea><GenericView viewId='" + NumberToText(viewId) +
                          u"'><FdtTextControl tag='19'/></GenericView></ApplicationArea></L>",
                      layout);
    }
    HRESULT GetViewData(std::int32_t, BSTR, BSTR* data) override
    {
        return Answer(u"<V><ControlData tag='19' value='" + value + u"'/></V>", data);
    }
    HRESULT GetParameterDescription(std::int32_t mode, std::int32_t, std::int32_t*, BSTR* data) override
    {
        return GetViewData(mode, nullptr, data);
    }
    HRESULT SetEngineeringValue(std::int32_t, std::int32_t, BSTR text, BSTR* answer) override
    {
        if (error.empty()) value = View(text);
        return Answer(error, answer);
    }
    HRESULT ManageEditSession(std::int32_t, std::int32_t, BSTR, VARIANT_BOOL* answer) override
    {
        return Answer(false, answer);
    }
    HRESULT GetViewDataEx(BSTR, std::int32_t, std::int32_t, BSTR*) override { return E_NOTIMPL; }
    HRESULT QueueParameterRequest(std::int32_t, BSTR, std::int32_t, BSTR, BSTR) override { return E_NOTIMPL; }
    HRESULT FlushEditRequests(BSTR, VARIANT_BOOL, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT FlushWriteEditRequests(BSTR, VARIANT_BOOL, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetFunctionId(BSTR, std::int32_t*) override { return E_NOTIMPL; }
};

bool CanUnload()
{
    return reinterpret_cast<HRESULT (*)()>(
               LoadFunction(std::filesystem::path(LIBRARY_FOLDER) / "Onskor.so", "DllCanUnloadNow"))() == S_OK;
}

class OnlineControl : public WindowTest, public TestFrame
{
};

} // namespace

TEST_F(OnlineControl, ShowsValuesAndWritesThem)
{
    ASSERT_EQ(RegisterLibrary(u"Onskor.so", LIBRARY_FOLDER), S_OK);
    const ComPtr<ValueDtm> dtm = MakeObject<ValueDtm>();
    ComPtr<IUnknown> object = ClassRegistry::Create(u"Onskor.UICtrl");
    Embed(object.As<IControlWindow>());
    Show();
    VARIANT_BOOL answer = VARIANT_FALSE;
    EXPECT_EQ(
        object.As<IDtmActiveXControl>()->Init(Bstr(u"window 1").Get(), Bstr(c_functionCall).Get(), dtm.Get(), &answer),
        S_OK);
    EXPECT_EQ(answer, VARIANT_TRUE);

    QLineEdit& edit = *Find<QLineEdit>();
    EXPECT_EQ(edit.text(), "3");
    Enter(edit, "4");
    EXPECT_EQ(dtm->value, u"4");
    dtm->error = u"The device is <b>busy</b>";
    Enter(edit, "5");
    EXPECT_EQ(edit.text(), "5");
    EXPECT_EQ(dtm->value, u"4");
    const auto hasTip = [](QLabel* label) { return label->toolTip().contains("&lt;b&gt;busy"); };
    EXPECT_TRUE(std::ranges::any_of(FindAll<QLabel>(), hasTip));
    dtm->value = u"6";
    dtm->Notify(100, u"19");
    EXPECT_TRUE(QTest::qWaitFor([&] { return edit.text() == "6"; }));

    Click(*FindAll<QPushButton>().back());
    EXPECT_EQ(dtm->closeRequests, std::vector<Text>{u"window 1"});
    EXPECT_EQ(object.As<IDtmActiveXControl>()->PrepareToRelease(&answer), S_OK);
    EXPECT_FALSE(CanUnload());
    delete widget;
    object = nullptr;
    EXPECT_TRUE(QTest::qWaitFor(CanUnload));
}

TEST(OnlineControlWithoutQt, IsRefused)
{
    const ApartmentScope apartment;
    ASSERT_EQ(RegisterLibrary(u"Onskor.so", LIBRARY_FOLDER), S_OK);
    EXPECT_THROW(ClassRegistry::Create(u"Onskor.UICtrl"), ComError);
}
