// What the online user interface does with the answers and notifications of its DTM.
#include "fdt/IMethodInteraction.h"
#include "fdt/IParameterAccess.h"
#include "fdt/ITavrelAccess.h"
#include "fdt/ITavrelAccess2.h"
#include "peers/frame/FrameControl.h"
#include "platform/ClassRegistry.h"
#include "platform/Library.h"
#include "tests/ui/ControlTest.h"
#include "ui/framework/NavigationArea.h"

#include <QLabel>
#include <QPushButton>

namespace {

// Has one parameter and one method on each page.
class ValueDtm final : public SmallDtm<IParameterAccess, IMethodInteraction, ITavrelAccess, ITavrelAccess2>
{
public:
    ValueDtm()
    {
        for (const char16_t* check : {u"IsIdentityCheckNeeded", u"IsConsistencyUploadNeeded"})
            items[check] = Variant(u"0");
    }

    Text value = u"3";
    Text error;             // The answer to the next value.
    Text page = u"Line";    // The name of the first one.
    Text edits;             // The actions of edit sessions that it was asked for.
    Text editAction;        // The one that has pages.
    Text response;          // The last page that came back.
    std::uint32_t eventLog = 0;
    Text logRequests;
    bool takesLogRequests = true;

private:
    HRESULT GetLayoutDescription(BSTR, std::int32_t, BSTR* layout) override
    {
        return Answer(u"<L><NavigationArea><Entry label='" + page +
                          u"' assignedApplicationViewId='9'/></NavigationArea></L>",
                      layout);
    }
    HRESULT GetViewLayoutDescription(BSTR, std::int32_t, std::int32_t viewId, BSTR* layout) override
    {
        return Answer(u"<L><ApplicationArea><GenericView viewId='" + NumberToText(viewId) +
                          u"'><FdtTextControl tag='19'/><FdtButtonControl tag='go' label='Go'/></GenericView>"
                          u"</ApplicationArea></L>",
                      layout);
    }
    HRESULT GetViewData(std::int32_t, BSTR, BSTR* data) override
    {
        return Answer(u"<V><ControlData tag='19' parameterID='19' value='" + value + u"'/></V>", data);
    }
    HRESULT GetParameterDescription(std::int32_t, std::int32_t, std::int32_t*, BSTR* data) override
    {
        return Answer(u"<ControlData tag='19' value='" + value + u"'/>", data);
    }
    HRESULT SetEngineeringValue(std::int32_t, std::int32_t, BSTR text, BSTR* answer) override
    {
        if (error.empty()) value = View(text);
        return Answer(error, answer);
    }
    HRESULT ManageEditSession(std::int32_t, std::int32_t action, BSTR, VARIANT_BOOL* answer) override
    {
        edits += NumberToText(action) + u" ";
        return Answer(editAction == NumberToText(action), answer);
    }

    HRESULT StartMethod(BSTR, BSTR, VARIANT_BOOL* result) override { return Answer(true, result); }
    HRESULT AbortMethod(BSTR, VARIANT_BOOL* result) override { return Answer(true, result); }
    HRESULT SetMethodResponse(BSTR text, VARIANT_BOOL* result) override
    {
        response = View(text);
        return Answer(true, result);
    }

    HRESULT GetEventLogPageType(std::uint32_t* type) override { return *type = eventLog, S_OK; }
    HRESULT ReadEventLog(std::uint8_t number, VARIANT_BOOL* result) override
    {
        logRequests += NumberToText(number) + u" ";
        return Answer(takesLogRequests, result);
    }
    HRESULT IsPrivateDialogEnabled(VARIANT_BOOL* enabled) override { return Answer(true, enabled); }

    // What the user interface does not ask here.
    HRESULT GetViewDataEx(BSTR, std::int32_t, std::int32_t, BSTR*) override { return E_NOTIMPL; }
    HRESULT QueueParameterRequest(std::int32_t, BSTR, std::int32_t, BSTR, BSTR) override { return E_NOTIMPL; }
    HRESULT FlushEditRequests(BSTR, VARIANT_BOOL, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT FlushWriteEditRequests(BSTR, VARIANT_BOOL, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetFunctionId(BSTR, std::int32_t*) override { return E_NOTIMPL; }
    HRESULT SetDTMShortAddress(std::int16_t, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetDTMShortAddress(std::int16_t*, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT OpenOnlineHelp(BSTR) override { return E_NOTIMPL; }
    HRESULT GetCachedInstrumentList(BSTR*) override { return E_NOTIMPL; }
    HRESULT RefreshInstrumentList(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT CancelRefreshInstrumentList(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT ResetMuxDevice(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT IsReadEventLogSupported(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT IsMuxKX10(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetDeviceType(BSTR*) override { return E_NOTIMPL; }
    HRESULT GetDTMShortAddressRange(std::int16_t*, std::int16_t*) override { return E_NOTIMPL; }
};

class OnlineModel : public WindowTest, public TestFrame
{
protected:
    ~OnlineModel() override
    {
        EXPECT_TRUE(!object || Close());
        delete widget;
        VARIANT_BOOL ignored = VARIANT_FALSE;
        witness->PrepareToRelease(&ignored);
    }

    void Open()
    {
        ASSERT_EQ(RegisterLibrary(u"Onskor.so", LIBRARY_FOLDER), S_OK);
        object = ClassRegistry::Create(u"Onskor.UICtrl");
        Embed(object.As<IControlWindow>());
        Show();
        VARIANT_BOOL answer = VARIANT_FALSE;
        EXPECT_EQ(object.As<IDtmActiveXControl>()->Init(Bstr(u"window 1").Get(), Bstr(c_functionCall).Get(), dtm.Get(),
                                                        &answer),
                  S_OK);
        EXPECT_EQ(answer, VARIANT_TRUE);
        EXPECT_EQ(witness->Init(nullptr, nullptr, dtm.Get(), &answer), S_OK);
    }
    bool Close()
    {
        VARIANT_BOOL answer = VARIANT_FALSE;
        EXPECT_EQ(object.As<IDtmActiveXControl>()->PrepareToRelease(&answer), S_OK);
        return answer == VARIANT_TRUE;
    }

    // At the end all of them have been heard.
    void Notify(std::initializer_list<std::pair<std::int32_t, Text>> notifications)
    {
        for (const auto& [code, text] : notifications)
            dtm->Notify(code, text);
        dtm->Notify(0, u"");
        witness->Log()->WaitFor(u"witness.UpdateUI(0");
        witness->Log()->Take();
    }
    template <typename T>
    T* Visible(const char* text = nullptr) const
    {
        for (T* each : FindAll<T>())
            if (each->isVisible() && (!text || each->text() == text)) return each;
        return nullptr;
    }

    const ComPtr<ValueDtm> dtm = MakeObject<ValueDtm>();
    ComPtr<IUnknown> object;

private:
    // Hears everything after the user interface.
    const ComPtr<FrameControl> witness = MakeObject<FrameControl>(std::make_shared<CallLog>(), u"witness", u"witness");
};

// The page of a method whose field has the tag of a parameter.
Text MethodPage(const Text& value)
{
    return u"<MethodPage><UILayoutDescription><ApplicationArea><GenericView viewId='1'>"
           u"<FdtTextControl tag='19'/><FdtButtonControl tag='ok' label='OK'/></GenericView></ApplicationArea>"
           u"</UILayoutDescription><ControlData tag='19' value='" +
           value + u"'/><Response clicked='ok'><Value tag='19' value='" + value + u"'/></Response></MethodPage>";
}

} // namespace

TEST_F(OnlineModel, AsksForNothingAfterARefusal)
{
    Open();
    QLineEdit& edit = *Visible<QLineEdit>();
    Notify({{100, u"19"}});
    dtm->error = u"Too high";
    dtm->edits.clear();
    Enter(edit, "5");
    EXPECT_EQ(edit.text(), "5");
    EXPECT_EQ(dtm->edits, u"");

    auto* close = Find<QPushButton>("##BUTTON_CLOSE");
    Click(*close);
    EXPECT_EQ(dtm->closeRequests, std::vector<Text>{u"window 1"});
    EXPECT_FALSE(close->isEnabled());
    dtm->error.clear();
    Enter(edit, "7"); // The window has stayed open, and the user goes on.
    EXPECT_TRUE(close->isEnabled());
    EXPECT_EQ(dtm->edits, u"5 13 12 4 ");
}

TEST_F(OnlineModel, LeavesThePageOfAMethodToTheUser)
{
    Open();
    Click(*Visible<QPushButton>("Go"));
    Notify({{5000, MethodPage(u"7")}});
    QLineEdit& edit = *Visible<QLineEdit>();
    EXPECT_EQ(edit.text(), "7");
    Enter(edit, "8");
    dtm->page = u"Zeile";
    Notify({{100, u"19"}, {120, u"19"}, {130, u""}, {502, u""}, {1, u"<DTMInfo languageChanged='1' state='Aborted'/>"}});
    ASSERT_EQ(Visible<QLineEdit>(), &edit);
    EXPECT_EQ(edit.text(), "8");
    EXPECT_TRUE(Visible<QPushButton>("OK")->isEnabled());
    EXPECT_FALSE(Close());
    Click(*Visible<QPushButton>("OK"));
    EXPECT_NE(dtm->response.find(u"<Value tag=\"19\" value=\"8\"/>"), Text::npos);
    EXPECT_FALSE(Visible<QPushButton>("OK")->isEnabled());

    auto* search = new QLineEdit(window.get()); // Of the frame.
    search->show();
    search->setFocus();
    Notify({{5001, u""}});
    EXPECT_EQ(Visible<QLineEdit>()->text(), "3");
    EXPECT_EQ(Find<CNavigationArea>()->topLevelItem(0)->text(0), "Zeile");
    Notify({{130, u""}, {150, u""}, {151, u"2"}});
    EXPECT_TRUE(search->hasFocus());
}

TEST_F(OnlineModel, ShowsWhatBelongsToAnEdit)
{
    dtm->editAction = u"12";
    Open();
    EXPECT_FALSE(Find<CNavigationArea>()->isVisible());
    Notify({{1600, MethodPage(u"Wait")}});
    EXPECT_EQ(Visible<QLineEdit>()->text(), "Wait");
    dtm->edits.clear();
    Notify({{1601, u""}});
    EXPECT_EQ(Visible<QLineEdit>()->text(), "3");
    EXPECT_TRUE(Find<CNavigationArea>()->isVisible());
    EXPECT_EQ(dtm->edits, u"6 4 "); // It does not begin once more.
}

TEST_F(OnlineModel, HasAnEventLogWithThreeButtons)
{
    dtm->eventLog = 2;
    Open();
    auto* tree = Find<CNavigationArea>();
    tree->setCurrentItem(tree->topLevelItem(1));
    const char* const c_names[] = {"Reset", "Acknowledge", "Clear All"};
    for (int i = 0; i < 3; ++i) {
        auto* button = Visible<QPushButton>(c_names[i]);
        ASSERT_TRUE(button);
        EXPECT_EQ(PlaceOnPage(*button), QRect(109 + 134 * i, 271, 122, 33));
        EXPECT_FALSE(button->isEnabled());
    }
    const auto fields = [&] {
        QString texts;
        for (const QLineEdit* field : FindAll<QLineEdit>())
            if (field->isVisible()) texts += field->text() + "|";
        return texts;
    };
    Notify({{700, u"<EventLog logEventNumber='5' numberOfEvents='2' time='1' loopNumber='3' logText='Pump'/>"}});
    EXPECT_EQ(fields(), "2|5|1|3|Pump|");
    Click(*Visible<QPushButton>("Acknowledge"));
    // An answer that cannot be used ends the waiting, too.
    for (const char16_t* answer : {u"", u"<EventLog logEventNumber='256' numberOfEvents='9'/>", u"<EventLog/>"}) {
        EXPECT_FALSE(Visible<QPushButton>("Clear All")->isEnabled());
        Notify({{700, answer}});
        EXPECT_EQ(fields(), "2|5|1|3|Pump|");
        EXPECT_TRUE(Visible<QPushButton>("Clear All")->isEnabled());
        Click(*Visible<QPushButton>("Clear All"));
    }
    EXPECT_EQ(dtm->logRequests, u"0 5 17 17 17 ");

    // Nobody waits for a request that was refused. The page is the user interface's own, so the DTM cannot reload it.
    dtm->takesLogRequests = false;
    Notify({{701, u""}, {120, u""}});
    EXPECT_EQ(dtm->logRequests, u"0 5 17 17 17 0 ");
    EXPECT_TRUE(Visible<QPushButton>("Clear All")->isEnabled());
}
