// The pages of the multiplexer's methods in the online user interface. The frame starts them.
#include "fdt/IMethodInteraction.h"
#include "tests/ui/OnlinePages.h"

#include <QPushButton>
#include <QToolTip>

using namespace HartCommand;

namespace {

struct MethodPages : OnlinePages
{
    void Start(std::u16string_view method)
    {
        VARIANT_BOOL isStarted = VARIANT_FALSE;
        frame->Dtm(u"T1").dtm.As<IMethodInteraction>()->StartMethod(Bstr(c_onlineControl).Get(), Bstr(method).Get(),
                                                                    &isStarted);
        ASSERT_EQ(isStarted, VARIANT_TRUE);
    }
    QPushButton& Ok() { return Button(Say(u"METHOD_LABEL_OK")); }
};

} // namespace

TEST_F(MethodPages, TellAsOftenAsTheUserTriesWhatIsWrong)
{
    OpenWith({});
    Start(u"rebuild_loop");
    Click(Ok());
    ASSERT_TRUE(QTest::qWaitFor([&] { return Shown<QLineEdit>(); }));
    auto* channel = Shown<QLineEdit>();
    QTest::keyClick(channel, Qt::Key_Delete);
    for (int i = 0; i < 3; ++i) {
        Click(Ok());
        EXPECT_TRUE(channel->hasFocus());
        EXPECT_TRUE(QToolTip::text().contains(Say(u"UI_TEXT_22")));
    }
    Click(Button(Say(u"METHOD_LABEL_CANCEL")));
    WaitForTree();
}

TEST_F(MethodPages, UnlockTheWindowIfTheRightMultiplexerComesMeanwhile)
{
    plant.SetIdentity({.maker = 1, .type = 2, .id = {5, 6, 7}});
    GoOnline();
    OpenWindow(c_onlineControl, c_onlineFunction);
    WaitForTree();
    SelectPage(u"conn_settings_menu");
    EXPECT_TRUE(QTest::qWaitFor([&] { return !Shown<QLabel>("Connected"); }));
    EXPECT_FALSE(CanBeChanged(Field<QLineEdit>(u"busyretrycount")));

    plant.SetModel(Multiplexer::Model::KX20);
    Start(u"write_mux_mode");
    Click(Ok()); // It connects.
    EXPECT_TRUE(QTest::qWaitFor([&] { return CanBeChanged(Field<QLineEdit>(u"busyretrycount")); }));
}
