// Tests what all user interfaces have in common, such as opening, closing, layout and keyboard input.
#include "fdt/DtmNotification.h"
#include "fdt/IControlRegistration.h"
#include "fdt/IDTMInfoAccess.h"
#include "tests/ui/ControlTest.h"
#include "ui/framework/FdtSplitterWindow.h"
#include "ui/framework/IdentificationArea.h"
#include "ui/framework/NavigationArea.h"
#include "ui/framework/StatusArea.h"
#include "ui/framework/controls/FdtTextControl.h"
#include "ui/framework/views/FdtControlFactory.h"
#include "ui/framework/views/IApplicationView.h"

#include <QDialog>
#include <QLabel>
#include <QPushButton>

using UserInterface = ControlTest;

// Shows a dialog, calls `useDialog` while the dialog is open, and returns the dialog's result.
static int RunDialog(CUIController& controller, std::function<void(QDialog&)> useDialog)
{
    QDialog dialog;
    QTimer::singleShot(0, &dialog, [&] { useDialog(dialog); });
    return controller.RunModal(dialog);
}

TEST_F(UserInterface, TabKeyCyclesThroughTreePageAndButtons)
{
    Open(c_twoPages);
    const std::vector<QWidget*> tabOrder{Find<CNavigationArea>(), Find<QLineEdit>(0), Find<QLineEdit>(1),
                                         Find<QPushButton>("Help"), Find<QPushButton>("Close")};
    for (const bool forward : {true, false})
        for (std::size_t i = 0; i < tabOrder.size(); ++i) {
            tabOrder[i]->setFocus();
            QTest::keyClick(tabOrder[i], forward ? Qt::Key_Tab : Qt::Key_Backtab);
            EXPECT_EQ(QApplication::focusWidget(),
                      tabOrder[(i + (forward ? 1 : tabOrder.size() - 1)) % tabOrder.size()])
                << i;
        }
    Find<QLineEdit>(0)->setText("34");
    tabOrder[0]->setFocus();
    QTest::keyClick(tabOrder[0], Qt::Key_Tab);
    EXPECT_EQ(Find<QLineEdit>(0)->selectedText(), "34");
    QTest::keyClick(tabOrder[1], Qt::Key_Tab, Qt::ControlModifier);
    EXPECT_EQ(QApplication::focusWidget(), tabOrder[1]);
}

// None of our buttons may become the default button of the frame application's dialog. Otherwise, pressing Enter in
// another field could restart the multiplexer.
TEST_F(UserInterface, HandlesEnterOnlyInItsOwnControls)
{
    window = std::make_unique<QDialog>();
    Resize(800, 600);
    Open(c_twoPages);
    window->hide();
    QLineEdit search(window.get());
    QPushButton ok("OK", window.get());
    int pressed = 0;
    QObject::connect(&ok, &QPushButton::clicked, [&] { ++pressed; });
    Show(); // Qt now chooses the default button of the dialog, which must be the OK button.

    const struct
    {
        QWidget* place;
        const char* typed;
        Text events;
        int pressed;
    } steps[] = {
        {&search, "PUMP", u"", 1},
        {Find<CNavigationArea>(), "", u"", 0},
        {Find<QLineEdit>(), "9", u"text 5 7 19=9\n", 0},
        {Find<QPushButton>("Close"), "", u"action 101 2\n", 0},
        // Enter in the search field must press OK, even though the Close button had the focus in the previous step.
        {&search, "", u"", 1},
    };
    model->TakeEvents();
    for (const auto& step : steps) {
        SCOPED_TRACE(&step - steps);
        step.place->setFocus();
        pressed = 0;
        QTest::keyClicks(step.place, step.typed);
        QTest::keyClick(step.place, Qt::Key_Return);
        EXPECT_EQ(model->TakeEvents(), step.events);
        EXPECT_EQ(pressed, step.pressed);
    }
    QTest::keyClick(Find<QLineEdit>(), Qt::Key_Escape);
    EXPECT_FALSE(window->isVisible());
}

// Holding Enter down after opening a page must not press a button on that page.
TEST_F(UserInterface, IgnoresAHeldEnterKeyOnButtons)
{
    Open(c_twoPages);
    model->TakeEvents();
    const auto send = [&](QEvent::Type type, quint64 time, bool isRepeated) {
        QKeyEvent event(type, Qt::Key_Return, Qt::NoModifier, "\r", isRepeated);
        event.setTimestamp(time);
        QApplication::sendEvent(Find<QPushButton>("Close"), &event);
    };
    send(QEvent::KeyPress, 10, true);
    // On X11, a release and a press with the same timestamp mean that the key is still held down.
    send(QEvent::KeyRelease, 50, false);
    send(QEvent::KeyPress, 50, false);
    EXPECT_EQ(model->TakeEvents(), u"");
    send(QEvent::KeyRelease, 90, false);
    send(QEvent::KeyPress, 500, false);
    EXPECT_EQ(model->TakeEvents(), u"action 101 2\n");
}

TEST_F(UserInterface, QueuesNotificationsWhileHandlingAnEvent)
{
    control->EnableUpdateQueue(true);
    Open(c_twoPages);
    // `control` queues notifications while it is busy, so the test cannot see when they arrive. The DTM notifies
    // `other` last, so once `other` has received a notification, `control` has received it too.
    ControlWindow other(dtm);
    other.Open(c_twoPages);
    const auto notifyWhileBusy = [&](CUIEventBase&) {
        RunDialog(*model->GetUIController(), [&](QDialog& dialog) {
            for (const int code : {2, 3, 4})
                dtm->Notify(code, u"");
            EXPECT_TRUE(QTest::qWaitFor([&] { return other.model->TakeUpdates().ends_with(u"4 "); }));
            // ActivateView() must not deliver the queued notifications while the click on Close is still being handled.
            model->GetUIController()->ActivateView(6);
            QCoreApplication::processEvents();
            dialog.accept();
        });
        EXPECT_EQ(model->TakeUpdates(), u"");
    };
    model->onEvent = notifyWhileBusy;
    Click(*Find<QPushButton>("Close"));
    dtm->Notify(5, u"");
    Text codes;
    EXPECT_TRUE(QTest::qWaitFor([&] { return (codes += model->TakeUpdates()).ends_with(u"5 "); }));
    EXPECT_EQ(codes, u"2 3 4 5 ");
}

// If the frame application deletes the window during an event, open dialogs must close. The widgets must stay alive
// until the event handler returns.
TEST_F(UserInterface, SurvivesTheLossOfItsWindowDuringADialog)
{
    Open(c_twoPages);
    const QPointer<QPushButton> button = Find<QPushButton>("Close");
    bool hasEnded = false;
    model->onEvent = [&](CUIEventBase&) {
        EXPECT_EQ(RunDialog(*model->GetUIController(), [&](QDialog&) { window.reset(); }), 0);
        EXPECT_EQ(RunDialog(*model->GetUIController(), [](QDialog&) { ADD_FAILURE(); }), 0);
        QCoreApplication::processEvents();
        EXPECT_TRUE(button); // The button must stay alive until its click handler returns.
        CActionEvent late(7);
        EXPECT_FALSE(model->GetUIController()->FireEvent(late));
        hasEnded = true;
    };
    Click(*button);
    EXPECT_TRUE(hasEnded);
    const std::weak_ptr<bool> lifetime = model->lifetime;
    control = nullptr; // The frame application may release the control without calling PrepareToRelease().
    EXPECT_TRUE(QTest::qWaitFor(
        [&] { return lifetime.expired() && !dtm->HasOpenControls() && !dtm->IsDataSetLocked() && !button; }));
}

// The frame application can close the control during an event, but the control must stay alive until the event handler
// returns.
TEST_F(UserInterface, CanBeClosedWhileAFieldHandlesInput)
{
    Open(c_twoPages);
    const std::weak_ptr<bool> lifetime = model->lifetime;
    model->onEvent = [this](CUIEventBase&) {
        IUnknown* const itself = control->Identity();
        RunDialog(*model->GetUIController(), [this](QDialog&) { Close(); });
        // Wait until only two references to the control are left. They belong to the event that is being handled.
        EXPECT_TRUE(QTest::qWaitFor([&] { return itself->AddRef(), itself->Release() <= 2; }));
    };
    const QPointer<QLineEdit> field = Find<QLineEdit>();
    Enter(*field, "7");
    EXPECT_TRUE(lifetime.expired());
    EXPECT_TRUE(QTest::qWaitFor([&] { return !field; }));
}

// Switching to the second page sends the text typed on the first page to the edit model. If the edit model responds by
// switching back to the first page, the second page must not stay visible.
TEST_F(UserInterface, ShowsOnlyTheActiveView)
{
    Open(c_twoPages);
    CUIController& controller = *model->GetUIController();
    model->onEvent = [&](CUIEventBase&) { controller.ActivateView(5); };
    Type(*Find<QLineEdit>(), "7");
    controller.ActivateView(6);
    EXPECT_EQ(controller.GetActiveViewId(), 5);
    EXPECT_TRUE(controller.GetView(5)->GetWindow()->isVisible());
    EXPECT_FALSE(controller.GetView(6)->GetWindow()->isVisible());
}

// If a view is removed while the user is typing, the unfinished entry is discarded.
TEST_F(UserInterface, ReceivesNoEventsFromARemovedView)
{
    Open(c_twoPages);
    CUIController& controller = *model->GetUIController();
    const QPointer<QLineEdit> edit = Find<QLineEdit>();
    Type(*edit, "7");
    model->TakeEvents();
    controller.RemoveView(5);
    EXPECT_EQ(model->TakeEvents(), u"");

    // The user enters a value, and the event handler removes the view that contains the field.
    controller.LoadLayout(c_twoPages);
    auto* next = Find<QLineEdit>();
    model->onEvent = [&](CUIEventBase& event) {
        controller.RemoveView(5);
        QCoreApplication::processEvents();
        event.SetErrorText(u"refused");
    };
    model->TakeEvents();
    Enter(*next, "8");
    EXPECT_TRUE(model->TakeEvents().ends_with(u"19=8\n"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return !edit; }));

    // The frame application closes the control while the user is typing.
    model->onEvent = [](CUIEventBase&) { ADD_FAILURE(); };
    controller.ActivateView(6);
    const QPointer<QLineEdit> last = Find<QLineEdit>();
    Type(*last, "9");
    Close();
    EXPECT_FALSE(last); // Must already be deleted, because deleteLater() has no effect while the program exits.
}

namespace {

class CustomControlFactory final : public ICustomFdtControlFactory
{
public:
    explicit CustomControlFactory(const char16_t* label) : m_label(label) {}

private:
    std::unique_ptr<CFdtControlBase> CreateControl(const XmlNode& element, IApplicationView& view,
                                                   CUIController& controller) override
    {
        if (element.Name() != u"Special") return nullptr;
        auto control = std::make_unique<CFdtTextControl>(1, view, &controller, false);
        control->CreateControl();
        control->SetLabel(m_label);
        return control;
    }
    const Text m_label;
};

} // namespace

TEST_F(UserInterface, KeepsItsControlFactoryWhenAnotherUserInterfaceCloses)
{
    constexpr std::u16string_view page =
        u"<L><ApplicationArea><GenericView viewId='9'><Special/></GenericView></ApplicationArea></L>";
    CustomControlFactory first(u"first");
    model->onCreateUI = [&] { model->GetUIController()->GetControlFactory().SetCustomFactory(&first); };
    Open(c_twoPages);
    {
        CustomControlFactory second(u"second");
        ControlWindow other(dtm);
        other.model->onCreateUI = [&] {
            other.model->GetUIController()->GetControlFactory().SetCustomFactory(&second);
        };
        other.Open(page);
        EXPECT_TRUE(other.Find<QLabel>("second"));
    }
    model->onViewRequest = [&](int) { model->GetUIController()->LoadLayout(page); };
    model->GetUIController()->ActivateView(9);
    EXPECT_TRUE(Find<QLabel>("first"));
}

TEST_F(UserInterface, UnregistersFromTheDtmIfItCannotStart)
{
    model->onCreateUI = [] { throw ComError(E_INVALIDARG); };
    Embed(As<IControlWindow>());
    EXPECT_EQ(Init(E_INVALIDARG), VARIANT_FALSE);
    EXPECT_FALSE(dtm->HasOpenControls());
    EXPECT_FALSE(dtm->IsDataSetLocked());
    EXPECT_EQ(PrepareToRelease(), VARIANT_TRUE);
}

namespace {

// Registers user interfaces through IControlRegistration, as DTMs of other vendors do.
class OtherDtm final : public SmallDtm<IControlRegistration, IDTMInfoAccess>
{
public:
    Text calls;

private:
    HRESULT RegisterControl(BSTR progId, BSTR invokeId, IDispatch* control, VARIANT_BOOL, VARIANT_BOOL* answer) override
    {
        EXPECT_TRUE(control);
        calls += u"register " + ToText(progId) + u" " + ToText(invokeId) + u"\n";
        return Answer(true, answer);
    }
    HRESULT UnregisterControl(BSTR invokeId, VARIANT_BOOL unlock, VARIANT_BOOL* answer) override
    {
        calls += u"unregister " + ToText(invokeId) + (unlock == VARIANT_TRUE ? u" and unlock\n" : u"\n");
        return Answer(true, answer);
    }
    HRESULT GetTranslatedText(BSTR key, BSTR* text) override { return Answer(u"(" + ToText(key) + u")", text); }
    HRESULT GetDtmStatus(BSTR* status) override { return Answer(u"<DTMInfo name='RV90' state='Online'/>", status); }
};

} // namespace

TEST_F(UserInterface, RegistersWithDtmsOfOtherVendors)
{
    const ComPtr<OtherDtm> other = MakeObject<OtherDtm>();
    Embed(As<IControlWindow>());
    Show();
    const auto open = [&](std::u16string_view functionCall) {
        VARIANT_BOOL answer = VARIANT_TRUE;
        EXPECT_EQ(As<IDtmActiveXControl>()->Init(Bstr(u"w").Get(), Bstr(functionCall).Get(), other.Get(), &answer),
                  S_OK);
        return answer;
    };
    EXPECT_EQ(open(u"<FDT xmlns='x-schema:dtmfunctioncallschema.xml'/>"), VARIANT_FALSE);
    EXPECT_EQ(other->calls, u"");
    EXPECT_EQ(open(c_onlineFunctionCall), VARIANT_TRUE);
    EXPECT_TRUE(Find<QLabel>("(RV90)"));
    EXPECT_TRUE(Find<QLabel>("(UI_TEXT_0)"));
    EXPECT_EQ(PrepareToRelease(), VARIANT_TRUE);
    EXPECT_EQ(other->calls, u"register Test.Control w\nunregister w and unlock\n");
}

TEST_F(UserInterface, OpensWithoutADataSetLockAndClosesOnlyIfTheModelAgrees)
{
    EXPECT_EQ(Init(), VARIANT_FALSE); // Fails, because the control has no window yet.
    EXPECT_FALSE(dtm->HasOpenControls());
    dtm->canLockDataSet = false;
    Open(c_twoPages);
    EXPECT_TRUE(dtm->HasOpenControls());
    EXPECT_FALSE(model->GetUIController()->IsEditable()); // The data set could not be locked.
    EXPECT_EQ(model->GetFunctionId(), 3u);

    model->canClose = false;
    EXPECT_EQ(PrepareToRelease(), VARIANT_FALSE);
    EXPECT_TRUE(dtm->HasOpenControls());
    model->canClose = true;
    EXPECT_EQ(PrepareToRelease(), VARIANT_TRUE);
    EXPECT_FALSE(dtm->HasOpenControls());
    model->canClose = false;
    EXPECT_EQ(PrepareToRelease(), VARIANT_TRUE); // Already closed, so the model is not asked.
}

TEST_F(UserInterface, FitsItsAreasIntoTheWindow)
{
    Open(c_twoPages);
    const auto heights = [&] {
        const auto height = [](const QWidget* area) { return area->height(); };
        return std::vector<int>{height(Find<CIdentificationArea>()), height(Find<CFdtSplitterWindow>()),
                                height(Find<CActionArea>()), height(Find<CStatusArea>())};
    };
    EXPECT_EQ(heights(), (std::vector<int>{70, 462, 46, 22}));
    EXPECT_EQ(Find<CNavigationArea>()->width(), 200);
    EXPECT_EQ(GeometryInWindow(*Find<QPushButton>("Help")), QRect(580, 541, 100, 28));
    EXPECT_EQ(GeometryInWindow(*Find<QPushButton>("Close")), QRect(690, 541, 100, 28));
    struct
    {
        int height;
        std::vector<int> areas;
    } const c_cases[] = {{140, {70, 2, 46, 22}}, {100, {32, 0, 46, 22}}, {30, {0, 0, 8, 22}}, {10, {0, 0, 0, 10}}};
    for (const auto& [height, areas] : c_cases) {
        Resize(800, height);
        EXPECT_EQ(heights(), areas) << height;
    }
    Resize(1600, 600);
    EXPECT_NEAR(Find<CNavigationArea>()->width(), 400, 5);

    // Dragging moves the splitter, but a double click does not.
    QWidget* bar = Find<CFdtSplitterWindow>()->handle(1);
    const QPoint inside(1, 100);
    QTest::mousePress(bar, Qt::LeftButton, {}, inside);
    QTest::mouseMove(bar, inside + QPoint(-240, 0));
    QTest::mouseRelease(bar, Qt::LeftButton, {}, inside + QPoint(-240, 0));
    EXPECT_NEAR(Find<CNavigationArea>()->width(), 160, 5);
    QTest::mouseDClick(bar, Qt::LeftButton, {}, inside);
    Resize(800, 600);
    EXPECT_NEAR(Find<CNavigationArea>()->width(), 80, 5);

    CUIController& controller = *model->GetUIController();
    Find<CNavigationArea>()->setFocus();
    controller.HideNavigationTree(true);
    EXPECT_TRUE(controller.IsNavigationTreeHidden());
    EXPECT_EQ(QApplication::focusWidget(), controller.GetView(5)->GetWindow());
    controller.HideActionArea(true);
    EXPECT_TRUE(QTest::qWaitFor([&] { return Find<CFdtSplitterWindow>()->height() == 508; }));
}

TEST_F(UserInterface, RequestsAMissingViewFromTheEditModel)
{
    Open(c_twoPages);
    CUIController& controller = *model->GetUIController();
    model->TakeEvents();
    controller.ActivateView(7);
    EXPECT_EQ(model->TakeEvents(), u"request 7\n"); // The edit model does not create view 7, so view 5 stays.
    EXPECT_EQ(controller.GetActiveViewId(), 5);
    EXPECT_TRUE(controller.GetView(5)->GetWindow()->isVisible());

    model->onViewRequest = [&](int) {
        EXPECT_FALSE(controller.IsBusy());
        controller.LoadLayout(u"<L><ApplicationArea><GenericView viewId='7'/></ApplicationArea></L>");
    };
    controller.ActivateView(7);
    EXPECT_EQ(model->TakeEvents(), u"request 7\nactive 7\n");
    EXPECT_FALSE(controller.GetView(5)->IsActive());
    EXPECT_FALSE(controller.GetView(5)->GetWindow()->isVisible());
    EXPECT_TRUE(controller.GetView(7)->IsActive());
    EXPECT_FALSE(controller.AddView(7, controller.GetView(5)));
    controller.ActivateView(7);
    EXPECT_EQ(model->TakeEvents(), u"active 7\n");
}

TEST_F(UserInterface, AppliesThePermissionsThatTheDtmReports)
{
    Open(c_twoPages);
    CUIController& controller = *model->GetUIController();
    const auto notify = [&](std::u16string_view info) { controller.UpdateUI(DtmNotification::DtmInfoChanged, info); };
    EXPECT_TRUE(controller.IsEditable());
    EXPECT_FALSE(controller.IsPrivateDialogEnabled());
    notify(u"<DTMInfo userLevel='observer' isPrivateDialogEnabled='1'/>");
    EXPECT_FALSE(controller.IsEditable());
    EXPECT_TRUE(controller.IsPrivateDialogEnabled());
    notify(u"<DTMInfo state='Offline'/>");
    notify(u"no document");
    EXPECT_FALSE(controller.IsEditable());
    EXPECT_TRUE(controller.IsPrivateDialogEnabled());
    // Only "observer" in lower case prevents editing, and only "1" enables private dialogs.
    notify(u"<DTMInfo userLevel='Observer' isPrivateDialogEnabled='true'/>");
    EXPECT_TRUE(controller.IsEditable());
    EXPECT_EQ(model->GetUserLevel(), u"Observer");
    EXPECT_FALSE(controller.IsPrivateDialogEnabled());
}

// An exception must not reach Qt, and the user must see that the value was not written.
TEST_F(UserInterface, ReportsAnExceptionInAnEventHandlerAsAnError)
{
    Open(c_twoPages);
    model->onEvent = [](CUIEventBase&) { throw std::runtime_error("no answer"); };
    CActionEvent event(1);
    EXPECT_FALSE(model->GetUIController()->FireEvent(event));
    EXPECT_EQ(event.GetErrorText(), u"no answer");
}

TEST_F(UserInterface, FocusesTheViewIfThereIsNoTree)
{
    model->onCreateUI = [&] { model->GetUIController()->HideNavigationTree(true); };
    Open(c_twoPages);
    EXPECT_EQ(QApplication::focusWidget(), Find<QLineEdit>());
}

TEST_F(UserInterface, SurvivesTheLossOfItsWindowWhileOpening)
{
    model->onCreateUI = [&] { window.reset(); };
    Embed(As<IControlWindow>());
    Init();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !dtm->HasOpenControls(); }));
}

TEST_F(UserInterface, SurvivesTheLossOfItsWindowWhileReadingTheDtmInformation)
{
    struct ListeningDtm final : SmallDtm<> // Notifies the test of each call to GetDTMInfo().
    {
        HRESULT GetDTMInfo(BSTR* information) override
        {
            onGetDtmInfo();
            return Answer(info, information);
        }
        std::function<void()> onGetDtmInfo;
    };
    const ComPtr<ListeningDtm> listeningDtm = MakeObject<ListeningDtm>();
    ControlWindow other(listeningDtm);
    listeningDtm->onGetDtmInfo = [&] { other.window.reset(); };
    other.Embed(other.As<IControlWindow>());
    other.Init();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !listeningDtm->HasOpenControls(); }));
}
