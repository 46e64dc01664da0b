// A minimal user interface with a DTM, for tests of the user interface framework.
#pragma once

#include "platform/Numbers.h"
#include "tests/ui/SmallDtm.h"
#include "tests/ui/WindowTest.h"
#include "ui/framework/ActionArea.h"
#include "ui/framework/EditModelBase.h"
#include "ui/framework/FdtActiveXControl.h"
#include "ui/framework/QtText.h"
#include "ui/framework/SharedIcons.h"
#include "ui/framework/controls/FdtControlBase.h"

#include <QTextDocumentFragment>

#include <functional>

inline constexpr std::u16string_view c_onlineFunctionCall =
    u"<FDT xmlns='x-schema:DTMFunctionCallSchema.xml' xmlns:func='x-schema:DTMFunctionsSchema.xml'>"
    u"<FDTFunctionCall func:functionId='3'/></FDT>";

inline constexpr std::u16string_view c_twoPages = uR"(<UILayoutDescription>
  <NavigationArea><Entry label="One" assignedApplicationViewId="5"><Entry label="Two" assignedApplicationViewId="6"/></Entry></NavigationArea>
  <ApplicationArea enableIconTooltip="1">
    <GenericView viewId="5" layoutManager="SingleColumnLayout">
      <FdtTextControl controlId="7" tag="19" label="Busy retries" unit="times"/><FdtTextControl tag="20" label="Line retries"/>
    </GenericView>
    <GenericView viewId="6" layoutManager="SingleColumnLayout"><FdtTextControl tag="21" label="Mode"/></GenericView>
  </ApplicationArea>
</UILayoutDescription>)";

// Records all events and notifications of the user interface. To respond to them, tests set callbacks such as
// `onEvent`.
class TestModel final : public CEditModelBase
{
public:
    using CEditModelBase::GetDtm;
    using CEditModelBase::GetFunctionId;
    using CEditModelBase::GetTranslatedText;
    using CEditModelBase::GetUIController;
    using CEditModelBase::GetUserLevel;

    // Returns the events, one per line, such as "text 5 7 19=9" for view 5, control 7, tag 19 and value 9.
    Text TakeEvents() { return std::exchange(m_events, {}); }
    // Returns the codes of the notifications since the last call.
    Text TakeUpdates() { return std::exchange(m_updates, {}); }

    Text layout;
    std::function<void()> onCreateUI = [] {};
    std::function<void(CUIEventBase&)> onEvent = [](CUIEventBase&) {}; // Called for each entry or button press.
    std::function<void(std::int32_t, std::u16string_view)> onNotification = [](std::int32_t, std::u16string_view) {};
    std::function<void(int viewId)> onViewRequest = [](int) {};
    bool canClose = true;
    // A std::weak_ptr to this object expires when the control is deleted.
    const std::shared_ptr<bool> lifetime = std::make_shared<bool>();

    void CreateUI() override
    {
        CUIController& controller = *GetUIController();
        controller.SetNavigationPaneRatio(0.25);
        controller.HideToolbar(true);
        controller.GetActionArea()->AddButton(100, u"Help");
        controller.GetActionArea()->AddButton(101, u"Close");
        onCreateUI();
        controller.LoadLayout(layout);
    }
    bool CanClose() override { return canClose; }
    void UpdateUI(std::int32_t code, std::u16string_view text) override
    {
        m_updates += NumberToText(code) + u" ";
        onNotification(code, text);
    }
    void OnViewStateChanged(int viewId) override { m_events += u"state of " + NumberToText(viewId) + u"\n"; }
    void OnHelp(int viewId, int context) override
    {
        m_events += u"help " + NumberToText(viewId) + u" " + NumberToText(context) + u"\n";
    }

private:
    bool RecordEvent(CUIEventBase& event, const Text& line)
    {
        m_events += line + u"\n";
        onEvent(event);
        return true;
    }
    bool RecordEvent(CControlEvent& event, std::u16string_view kind, const Text& value, bool isValid = true)
    {
        return RecordEvent(event, Text(kind) + u" " + NumberToText(event.GetViewId()) + u" " +
                                      NumberToText(event.GetControlId()) + u" " + event.GetTag() + u"=" + value +
                                      (isValid ? u"" : u" (not valid)"));
    }

    bool OnActionEvent(CActionEvent& event) override
    {
        return RecordEvent(event,
                           u"action " + NumberToText(event.GetActionId()) + u" " + NumberToText(event.GetCheckState()));
    }
    bool OnCommandEvent(CCommandEvent& event) override { return RecordEvent(event, u"command", {}); }
    bool OnViewActivatedEvent(CViewActivatedEvent& event) override
    {
        m_events += u"active " + NumberToText(event.GetViewId()) + u"\n";
        return true;
    }
    bool OnViewRequestEvent(CViewRequestEvent& event) override
    {
        m_events += u"request " + NumberToText(event.GetViewId()) + u"\n";
        onViewRequest(event.GetViewId());
        return true;
    }
    bool OnBitEnumSetEvent(CBitEnumSetEvent& event) override
    {
        return RecordEvent(event, u"bits", NumberToText(event.GetValue()), event.IsValid());
    }
    bool OnComboBoxSetEvent(CComboBoxSetEvent& event) override
    {
        return RecordEvent(event, u"choice",
                           event.GetChoice().GetTag() + u" at " + NumberToText(event.GetSelectedIndex()));
    }
    bool OnTextDataSetEvent(CTextDataSetEvent& event) override
    {
        return RecordEvent(event, u"text", event.GetValue(), event.IsValid());
    }
    bool OnGenericSetEvent(CGenericSetEvent& event) override
    {
        return RecordEvent(event, u"value", event.GetValue(), event.IsValid());
    }
    bool OnOptionSetEvent(COptionSetEvent& event) override
    {
        return RecordEvent(event, u"option", event.GetChoice().GetTag());
    }

    Text m_events;
    Text m_updates;
};

class TestControl final : public FdtActiveXControl<TestModel>
{
public:
    explicit TestControl(const LayoutOptions& layoutOptions)
        : FdtActiveXControl(u"Test.Control", layoutOptions, {765, 668})
    {
    }

    using FdtActiveXControl::EnableUpdateQueue;
    using FdtActiveXControl::GetModel;
};

// A frame window with a TestControl. Tests can open several windows for the same DTM.
class ControlWindow : public TestFrame
{
public:
    explicit ControlWindow(ComPtr<SmallDtm<>> dtmToOpen, const LayoutOptions& layoutOptions = c_onlineLayoutOptions)
        : dtm(std::move(dtmToOpen)),
          control(MakeObject<TestControl>(layoutOptions))
    {
    }
    ~ControlWindow() { Close(); }

    // Before calling Open(), set up `dtm` and `model`: the user interface calls both while opening.
    void Open(std::u16string_view layout)
    {
        model->layout = layout;
        Embed(As<IControlWindow>());
        Show();
        EXPECT_EQ(Init(), VARIANT_TRUE);
    }
    VARIANT_BOOL Init(HRESULT expectedResult = S_OK)
    {
        VARIANT_BOOL answer = VARIANT_TRUE;
        EXPECT_EQ(As<IDtmActiveXControl>()->Init(Bstr(m_invokeId).Get(), Bstr(c_onlineFunctionCall).Get(), dtm.Get(),
                                                 &answer),
                  expectedResult);
        return answer;
    }

    // Closes the control as a frame application does.
    void Close()
    {
        if (!control) return;
        EXPECT_EQ(PrepareToRelease(), VARIANT_TRUE);
        delete widget;
        control = nullptr;
    }
    VARIANT_BOOL PrepareToRelease()
    {
        VARIANT_BOOL answer = VARIANT_FALSE;
        EXPECT_EQ(As<IDtmActiveXControl>()->PrepareToRelease(&answer), S_OK);
        return answer;
    }

    // Updates the active view as if the DTM had returned new data.
    void SetData(std::u16string_view xml)
    {
        model->GetUIController()->UpdateView(model->GetUIController()->GetActiveViewId(), xml);
    }

    template <typename Interface>
    ComPtr<Interface> As() const
    {
        return ComPtr<IUnknown>(control->Identity()).As<Interface>();
    }

    const ComPtr<SmallDtm<>> dtm;
    ComPtr<TestControl> control;
    TestModel* const model = &control->GetModel(); // Lives as long as the control.

private:
    static inline int s_windowCount = 0;
    const Text m_invokeId = u"window " + NumberToText(++s_windowCount);
};

// Returns the id and tooltip of the icon beside an input field, such as "31 This value is modified!".
inline Text IconAndTooltipOf(const QWidget& input)
{
    const QWidget* row = &input;
    while (!dynamic_cast<const CFdtControlBase*>(row))
        row = row->parentWidget();
    for (const QLabel* part : row->findChildren<QLabel*>())
        for (const int icon : {34, 31, 30, 16, 29}) {
            // Icon ids: 34 normal, 31 modified, 30 invalid, 16 read periodically, 29 not available.
            const QPixmap expected = CSharedIcons::GetIcon(icon).pixmap(QSize(16, 16), row->devicePixelRatio());
            if (part->pixmap().isNull() || part->pixmap().toImage() != expected.toImage()) continue;
            const Text toolTip = FromQt(QTextDocumentFragment::fromHtml(part->toolTip()).toPlainText());
            return NumberToText(icon) + (toolTip.empty() ? u"" : u" ") + toolTip;
        }
    return u"no icon";
}

// The user interface is closed until the test calls Open(), for example with `c_twoPages`.
class ControlTest : public WindowTest, public ControlWindow
{
protected:
    explicit ControlTest(const LayoutOptions& layoutOptions = c_onlineLayoutOptions)
        : ControlWindow(MakeObject<SmallDtm<>>(), layoutOptions)
    {
    }
};
