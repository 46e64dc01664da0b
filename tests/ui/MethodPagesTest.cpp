// Tests the pages that device methods show in the online user interface.
#include "fdt/DtmNotification.h"
#include "fdt/IMethodInteraction.h"
#include "fdt/IUpdateUI.h"
#include "tests/ui/OnlinePages.h"

#include <QPushButton>
#include <QToolTip>

using namespace HartCommand;

namespace {

// Tests the pages of device methods in the online window, from the first page to the return to the
// page tree. Most tests start a method through the DTM T1 and then answer its pages with clicks
// and keys, as a user would. ShowTheirWholeText instead sends page descriptions straight to the
// control, so it can check many texts without running the methods.
struct MethodPages : OnlinePages
{
    void Start(std::u16string_view method)
    {
        VARIANT_BOOL isStarted = VARIANT_FALSE;
        frame->GetEntry(u"T1").dtm.As<IMethodInteraction>()->StartMethod(Bstr(c_onlineControlProgId).Get(),
                                                                         Bstr(method).Get(), &isStarted);
        // A failed ASSERT leaves only this function, and the calling test continues.
        ASSERT_EQ(isStarted, VARIANT_TRUE);
    }
    // Searches at each call, so it finds the button of the page that is currently shown.
    QPushButton& Ok() { return Button(Translate(u"METHOD_LABEL_OK")); }
};

} // namespace

TEST_F(MethodPages, ShowTheErrorAfterEachInvalidAttempt)
{
    OpenWithSettings({});
    Start(u"rebuild_loop");
    Click(Ok());
    ASSERT_TRUE(QTest::qWaitFor([&] { return FindVisible<QLineEdit>(); }));
    // The pointer is kept for all three attempts, so the page must keep this same field after an
    // error.
    auto* channel = FindVisible<QLineEdit>();
    QTest::keyClick(channel, Qt::Key_Delete);
    for (int i = 0; i < 3; ++i) {
        Click(Ok());
        EXPECT_TRUE(channel->hasFocus());
        EXPECT_TRUE(QToolTip::text().contains(Translate(u"UI_TEXT_22")));
    }
    Click(Button(Translate(u"METHOD_LABEL_CANCEL")));
    WaitForTree();
}

// A device method may show its page while the user is typing. The keystrokes must not trigger the page's buttons.
TEST_F(MethodPages, DoNotReceiveKeysMeantForAnotherPage)
{
    OpenWithSettings({});
    SelectPage(u"dev_data_menu");
    auto& field = Field<QLineEdit>(u"long_tag");
    WaitUntilUnlocked(field);
    Type(field, "Tank");
    Start(u"reset_method");
    QPushButton& ok = Ok();
    // Space and Return would press a button that has the focus. The keys go to whichever widget
    // has the focus after the method has started, as they would for a user who is still typing.
    for (const Qt::Key key : {Qt::Key_Space, Qt::Key_Return})
        QTest::keyClick(window->focusWidget(), key);
    EXPECT_TRUE(ok.isEnabled());
    // The button must remain within reach of the keyboard: a single Tab leads to it.
    QTest::keyClick(window->focusWidget(), Qt::Key_Tab);
    EXPECT_TRUE(ok.hasFocus());
    Click(Button(Translate(u"METHOD_LABEL_CANCEL")));
    WaitForTree();
}

// Even the longest text of a device method must fit on its page, including the final note about the OK button.
TEST_F(MethodPages, ShowTheirWholeText)
{
    const auto control = OpenWithSettings({}).As<IUpdateUI>();
    const auto show = [&](std::u16string_view key, std::u16string_view note) {
        const Text text = FromQt(Translate(key) + "\n\n" + Translate(note));
        // The layout gives the text a fixed box of 400 x 100 above the button, and the text itself
        // arrives separately in ControlData, matched by its tag. It is escaped because it becomes
        // an XML attribute.
        control->UpdateUI(DtmNotification::MethodPage, Variant(uR"(<MethodPage><UILayoutDescription><ApplicationArea>
              <GenericView layoutManager="SingleColumnLayout" viewId="1"><FdtCaptionControl controlId="1" label="Title"/>
                <FdtStaticTextControl controlId="2" label="" tag="static_control">
                  <OverwriteSize controlWidth="400" controlHeight="100"/></FdtStaticTextControl>
                <FdtButtonControl controlId="3" label="OK" tag="ok" groupType="1"/>
              </GenericView></ApplicationArea></UILayoutDescription>
              <ControlData tag="static_control" label=")" + EscapeXml(text) +
                                                               u"\"/><Response clicked='ok'/></MethodPage>")
                                                           .Get());
        const auto* label = FindVisible<QLabel>(ToQt(text));
        ASSERT_TRUE(label) << ToUtf8(key);
        // heightForWidth() is the height that the wrapped text needs at the label's present width.
        // If it exceeds the label's height, the end of the text is cut off.
        EXPECT_LE(label->heightForWidth(label->width()), label->height()) << ToUtf8(key);
        EXPECT_LT(GeometryInWindow(*label).bottom(), GeometryInWindow(Button("OK")).top()) << ToUtf8(key);
        SavePicture(ToUtf8(key).c_str());
    };
    for (const char16_t* key :
         {u"reset_method_Help", u"write_mux_mode_Help", u"self_test_method_Help", u"rebuild_loop_Help"})
        show(key, u"METHOD_START_SCREEN_NOTE");
    // Later pages carry the closing note, which may differ in length from the starting note, so
    // each text is measured with its own.
    for (const char16_t* key : {u"reset_method_2", u"reset_method_3", u"self_test_method_2", u"self_test_method_3",
                                u"self_test_method_4", u"self_test_method_5", u"rebuild_loop_8", u"rebuild_loop_9"})
        show(key, u"METHOD_END_NOTE");
    control->UpdateUI(DtmNotification::MethodHasEnded, Variant(u"").Get());
}

TEST_F(MethodPages, UnlockTheWindowOnceTheExpectedMultiplexerIsConnected)
{
    plant.SetIdentity({.manufacturer = 1, .type = 2, .id = {5, 6, 7}});
    GoOnline();
    OpenWindow(c_onlineControlProgId, c_onlineFunctionId);
    WaitForTree();
    SelectPage(u"conn_settings_menu");
    EXPECT_TRUE(QTest::qWaitFor([&] { return !FindVisible<QLabel>("Connected"); }));
    // The field is locked at first, so the unlocking below can only come from the method.
    EXPECT_FALSE(IsUnlocked(Field<QLineEdit>(u"busyretrycount")));

    // The model changes before the method starts, so that the method finds the new one when it
    // connects.
    plant.SetModel(Multiplexer::Model::KX20);
    Start(u"write_mux_mode");
    Click(Ok()); // The method connects the DTM, which unlocks the fields.
    EXPECT_TRUE(QTest::qWaitFor([&] { return IsUnlocked(Field<QLineEdit>(u"busyretrycount")); }));
}
