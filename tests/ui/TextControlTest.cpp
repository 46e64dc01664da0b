// The road of a value between a field, the edit model and the DTM.
#include "tests/ui/ControlTest.h"

#include <QLineEdit>

TEST_F(ControlTest, ATextGoesToTheModelAndBack)
{
    Open(c_twoPages);
    EXPECT_EQ(model->TakeEvents(), u"active 5\n");
    SetData(u"<V><ControlData tag='19' value='3'/></V>");
    auto* edit = Find<QLineEdit>();
    ASSERT_TRUE(edit);
    EXPECT_EQ(edit->text(), "3");

    Enter(*edit, "9");
    EXPECT_EQ(model->TakeEvents(), u"text 5 20000 19=9\n");

    model->onUpdate = [&](std::int32_t, std::u16string_view text) { SetData(text); };
    dtm->Notify(100, u"<V><ControlData tag='19' value='4'/></V>");
    EXPECT_TRUE(QTest::qWaitFor([&] { return edit->text() == "4"; }));
    EXPECT_EQ(model->TakeEvents(), u"");
    Save("page");
}
