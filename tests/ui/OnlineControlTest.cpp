// The online user interface as a frame gets it: a library, found by its name.
#include "fdt/IParameterAccess.h"
#include "platform/ClassRegistry.h"
#include "platform/Library.h"
#include "tests/ui/ControlTest.h"

#include <QLabel>
#include <QPushButton>

namespace {

// Has one page.
class ValueDtm final : public SmallDtm<IParameterAccess>
{
public:
    ValueDtm()
    {
        for (const char16_t* check : {u"IsIdentityCheckNeeded", u"IsConsistencyUploadNeeded"})
            items[check] = Variant(u"0");
    }

    Text controls = u"<FdtTextControl tag='19'/>";
    std::map<Text, Text> values{{u"19", u"value='3'"}}; // Attributes of the control data, by their tags.
    Text error;                                         // The answer to the next value.

private:
    HRESULT GetLayoutDescription(BSTR, std::int32_t, BSTR* layout) override
    {
        return Answer(u"<L><NavigationArea><Entry label='Line' assignedApplicationViewId='9'/></NavigationArea></L>",
                      layout);
    }
    HRESULT GetViewLayoutDescription(BSTR, std::int32_t, std::int32_t viewId, BSTR* layout) override
    {
        return Answer(u"<L><ApplicationArea><GenericView layoutManager='SingleColumnLayout' viewId='" +
                          NumberToText(viewId) + u"'>" + controls + u"</GenericView></ApplicationArea></L>",
                      layout);
    }
    HRESULT GetViewData(std::int32_t, BSTR, BSTR* data) override
    {
        Text all;
        for (const auto& [tag, attributes] : values)
            all += u"<ControlData tag='" + tag + u"' " + attributes + u"/>";
        return Answer(u"<V>" + all + u"</V>", data);
    }
    HRESULT GetParameterDescription(std::int32_t mode, std::int32_t, std::int32_t*, BSTR* data) override
    {
        return GetViewData(mode, nullptr, data);
    }
    HRESULT SetEngineeringValue(std::int32_t, std::int32_t tag, BSTR text, BSTR* answer) override
    {
        if (error.empty()) values[NumberToText(tag)] = u"value='" + ToText(text) + u"'";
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
protected:
    OnlineControl() { EXPECT_EQ(RegisterLibrary(u"Onskor.so", LIBRARY_FOLDER), S_OK); }
    ~OnlineControl() { Close(); }

    void Open()
    {
        object = ClassRegistry::Create(u"Onskor.UICtrl");
        Embed(object.As<IControlWindow>());
        Show();
        VARIANT_BOOL answer = VARIANT_FALSE;
        EXPECT_EQ(object.As<IDtmActiveXControl>()->Init(Bstr(u"window 1").Get(), Bstr(c_functionCall).Get(), dtm.Get(),
                                                        &answer),
                  S_OK);
        EXPECT_EQ(answer, VARIANT_TRUE);
    }
    void Close()
    {
        if (!object) return;
        VARIANT_BOOL answer = VARIANT_FALSE;
        EXPECT_EQ(object.As<IDtmActiveXControl>()->PrepareToRelease(&answer), S_OK);
        EXPECT_FALSE(CanUnload());
        delete widget;
        object = nullptr;
    }

    const ComPtr<ValueDtm> dtm = MakeObject<ValueDtm>();
    ComPtr<IUnknown> object;
};

} // namespace

TEST_F(OnlineControl, ShowsValuesAndWritesThem)
{
    Open();
    QLineEdit& edit = *Find<QLineEdit>();
    EXPECT_EQ(edit.text(), "3");
    Enter(edit, "4");
    EXPECT_EQ(dtm->values[u"19"], u"value='4'");
    dtm->error = u"The device is <b>busy</b>";
    Enter(edit, "5");
    EXPECT_EQ(edit.text(), "5");
    EXPECT_EQ(dtm->values[u"19"], u"value='4'");
    const auto hasTip = [](QLabel* label) { return label->toolTip().contains("&lt;b&gt;busy"); };
    EXPECT_TRUE(std::ranges::any_of(FindAll<QLabel>(), hasTip));
    dtm->values[u"19"] = u"value='6'";
    dtm->Notify(100, u"19");
    EXPECT_TRUE(QTest::qWaitFor([&] { return edit.text() == "6"; }));

    Click(*FindAll<QPushButton>().back());
    EXPECT_EQ(dtm->closeRequests, std::vector<Text>{u"window 1"});
    Close();
    EXPECT_TRUE(QTest::qWaitFor(CanUnload));
}

TEST_F(OnlineControl, TakesOnlyNumbersOfTheRightKind)
{
    const struct
    {
        std::u16string_view type, format;
        const char *keys, *text;
    } cases[] = {
        {u"EUInt8", u"", "2565", "255"},
        {u"EUInt16", u"", "-1.e 2", "12"},
        {u"EInt8", u"", "-1298", "-128"},
        {u"EInt16", u"%3d", "-1234", "-123"},
        {u"EFloat", u"%.2f", "-3.141e-2e", "-3.14e-2"},
        {u"EFloat", u"%3.1f", "1234.56", "123.5"},
        {u"EFloat", u"%u", "1234.56e39", "1234.56e3"},
        {u"EDouble", u"", "1e999", "1e99"},
        {u"", u"", "1-e", ""}, // Not known: nothing can be wrong.
    };
    dtm->controls.clear();
    dtm->values.clear();
    for (std::uint32_t tag = 1; const auto& [type, format, keys, text] : cases) {
        const Text number = NumberToText(tag++);
        dtm->controls += u"<FdtNumericControl tag='" + number + u"' editFormat='" + Text(format) + u"'/>";
        dtm->values[number] = u"valueType='" + Text(type) + u"'";
    }
    Open();
    for (int index = 0; const auto& [type, format, keys, text] : cases) {
        QLineEdit& edit = *Find<QLineEdit>(index++);
        edit.setFocus();
        QTest::keyClicks(&edit, keys);
        EXPECT_EQ(edit.text(), text);
    }
}

TEST_F(OnlineControl, SeesANumberAsItWillBe)
{
    dtm->controls = u"<FdtNumericControl tag='19' label='Busy retries'><Location x='90' y='90'/>"
                    u"<OverwriteSize controlWidth='50'/></FdtNumericControl><FdtNumericControl tag='20' enabled='true'/>";
    dtm->values = {{u"19", u"value=' 42 ' valueType='EUInt8' unit='times'"}, {u"20", u"value='7' valueType='EUInt8'"}};
    Open();
    QLineEdit& edit = *Find<QLineEdit>();
    EXPECT_EQ(PlaceOnPage(edit), QRect(248, 20, 200, 24));
    EXPECT_EQ(edit.text(), "42");
    edit.setFocus();
    edit.setSelection(0, 1);
    QTest::keyClicks(&edit, "25"); // 252, after 22.
    EXPECT_EQ(edit.text(), "252");
    edit.setCursorPosition(0);
    QTest::keyClicks(&edit, "1");
    EXPECT_EQ(edit.text(), "252");
    QTest::keyClick(&edit, Qt::Key_Delete);
    QTest::keyClicks(&edit, "1");
    QTest::keyClick(&edit, Qt::Key_Return);
    EXPECT_EQ(dtm->values[u"19"], u"value='152'");

    Type(*Find<QLineEdit>(1), "8");
    EXPECT_EQ(Find<QLineEdit>(1)->text(), "7"); // Locked by its layout.
    dtm->values = {{u"19", u""}};
    dtm->Notify(100, u"19");
    EXPECT_TRUE(QTest::qWaitFor([&] { return edit.text().isEmpty(); }));
    Save("numbers");
}

TEST(OnlineControlWithoutQt, IsRefused)
{
    const ApartmentScope apartment;
    ASSERT_EQ(RegisterLibrary(u"Onskor.so", LIBRARY_FOLDER), S_OK);
    EXPECT_THROW(ClassRegistry::Create(u"Onskor.UICtrl"), ComError);
}
