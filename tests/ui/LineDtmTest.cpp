// Tests the DTM of a HART line and its two user interfaces: the About page and the list of polling addresses.
#include "peers/communication/LineDtm.h"

#include "fdt/IFdtEvents.h"
#include "fdt/UserInterfaces.h"
#include "peers/frame/Frame.h"
#include "peers/instrument/ChildDtm.h"
#include "peers/window/DeviceFunctions.h"
#include "platform/ClassRegistry.h"
#include "tests/ui/SmallDtm.h"
#include "tests/ui/WindowTest.h"

#include <QPushButton>
#include <QSignalSpy>
#include <QTextBrowser>
#include <QTreeWidget>

#include <fstream>

namespace {

// Puts a line DTM into a simulated frame and tests it from both sides: through the interfaces that
// a frame or user interface calls, and through the real controls embedded in a test window. The
// constructor registers the libraries, adds the DTM under the tag "Line" and advances it to the
// configured stage, so each test starts from there. Tests of the address list then add child DTMs
// whose channel path leads to that line.
class LineDtmTest : public WindowTest, public TestFrame
{
protected:
    LineDtmTest()
    {
        for (const char16_t* library :
             {u"Adrovy.so", u"Beltaro.so", u"TroskSatellite_01.dll", u"TroskSatellite_02.dll"})
            RegisterLibrary(library, LIBRARY_FOLDER);
        frame->AddDtm({.systemTag = u"Line", .dtm = line->Identity(), .deviceType = u"HART line"});
        frame->AdvanceDtm(u"Line", DtmStage::Configured);
    }

    // Reads the functions anew on each call, so a test can poll it while a control opens or
    // closes. A missing About entry counts as not offered, just like an unavailable one.
    bool IsAboutOffered() const
    {
        for (const DeviceFunction& function : ReadFunctions(line->Identity()))
            if (function.label == u"About") return function.isAvailable;
        return false;
    }

    // Members are constructed in this order and destroyed in reverse, so the frame exists before
    // the DTM and outlives this reference to it.
    const FrameScope frame{FrameVersion::Fdt121};
    const ComPtr<LineDtm> line = MakeObject<LineDtm>();
};

// Records the list that the DTM sends to a registered user interface as one flat text. Every field
// is followed by a bar, so an empty field stays visible: a device without a manufacturer ends in
// "||".
class DtmList final : public ComObject<IAddressSettingUICallback>
{
public:
    Text rows;

private:
    HRESULT ClearDtmList() override
    {
        // A list that is sent again replaces the old rows instead of adding to them.
        rows.clear();
        return S_OK;
    }
    HRESULT AddDtm(BSTR identity, BSTR address, BSTR tag, BSTR deviceType, BSTR manufacturer) override
    {
        for (const BSTR text : {identity, address, tag, deviceType, manufacturer})
            rows.append(View(text)).append(u"|");
        return S_OK;
    }
};

} // namespace

TEST_F(LineDtmTest, ShowsItsAboutPage)
{
    EXPECT_TRUE(IsAboutOffered());
    const auto control = ClassRegistry::Create(c_aboutControlProgId);
    Resize(458, 341);
    Embed(control.As<IControlWindow>());
    EXPECT_EQ(widget->sizeHint(), QSize(458, 341));
    Show();
    frame->OpenControl(u"Line", control.As<IDtmActiveXControl>(), u"about",
                       u"<FDT xmlns='x-schema:DTMFunctionCallSchema.xml'/>");
    // While its page is open, the function is unavailable, which keeps a second About page from
    // being offered.
    EXPECT_FALSE(IsAboutOffered());

    QTextBrowser& page = *Find<QTextBrowser>();
    EXPECT_TRUE(page.toPlainText().contains("HART Line DTM")) << page.toPlainText().toStdString();
    EXPECT_TRUE(page.toPlainText().contains("1.0"));
    SavePicture("about");
    QPushButton& close = *Find<QPushButton>("Close");
    // A window much smaller than the preferred 458 x 341 shows how the space is shared: the text
    // takes the full width and the upper 50 pixels, and the button stays below it.
    Resize(200, 100);
    EXPECT_EQ(GeometryInWindow(page), QRect(0, 0, 200, 50));
    EXPECT_EQ(GeometryInWindow(close).topLeft(), QPoint(100, 70));
    QSignalSpy clicks(&close, &QPushButton::clicked);
    // Holding down the Return key must not press the button. X11 does not always mark repeated keys.
    for (const bool isMarkedAsRepeated : {true, false})
        for (const auto type : {QEvent::KeyRelease, QEvent::KeyPress}) {
            QKeyEvent held(type, Qt::Key_Return, Qt::NoModifier, {}, isMarkedAsRepeated);
            // When a key is held down, X11 sends a release and a press with the same time. Both
            // events therefore carry the same timestamp, which is the only hint left in the round
            // without the repeat mark.
            held.setTimestamp(7);
            QApplication::sendEvent(&page, &held);
        }
    EXPECT_EQ(clicks.count(), 0);
    // A real keystroke, sent to the text and not to the button, must still close the page. This
    // also shows that the check above did not pass merely because Return has no effect.
    QTest::keyClick(&page, Qt::Key_Return);
    frame->WaitForCall(u"CloseActiveXControlRequest(about)");
    EXPECT_TRUE(QTest::qWaitFor([&] { return IsAboutOffered(); }));
}

TEST_F(LineDtmTest, OffersTheAboutPageAgainAfterItsWindowWasDeleted)
{
    const auto control = ClassRegistry::Create(c_aboutControlProgId);
    Embed(control.As<IControlWindow>());
    frame->OpenControl(u"Line", control.As<IDtmActiveXControl>(), u"about",
                       u"<FDT xmlns='x-schema:DTMFunctionCallSchema.xml'/>");
    EXPECT_FALSE(IsAboutOffered());
    // The window disappears without a close request or PrepareToRelease(), so the DTM has to
    // notice the end of the control from the deletion alone.
    delete widget;
    EXPECT_TRUE(QTest::qWaitFor([&] { return IsAboutOffered(); }));
}

TEST_F(LineDtmTest, TheAboutPageDoesNotFollowLinks)
{
    const std::filesystem::path file = Settings::HomeFolder() / "About.html";
    // The link fills the heading, so that a fixed point near the top left corner hits it.
    std::ofstream(file) << "<h1><a href='About.html#other'>All of this is a link</a></h1>";
    const auto dtm = MakeObject<SmallDtm<>>();
    dtm->items[u"DTMABOUT_HTML"] = Variant(Files::ToText(file));
    const auto control = ClassRegistry::Create(c_aboutControlProgId);
    Embed(control.As<IControlWindow>());
    Show();
    VARIANT_BOOL isOpen = VARIANT_FALSE;
    control.As<IDtmActiveXControl>()->Init(
        Bstr(u"about").Get(), Bstr(u"<FDT xmlns='x-schema:DTMFunctionCallSchema.xml'/>").Get(), dtm.Get(), &isOpen);
    QTextBrowser& page = *Find<QTextBrowser>();
    const QPoint link(30, 30);
    // Without a link under this point the click would do nothing, and the test would pass without
    // testing anything.
    ASSERT_FALSE(page.anchorAt(link).isEmpty());
    QTest::mouseClick(page.viewport(), Qt::LeftButton, {}, link);
    // Following the link would have added "#other" to the source.
    EXPECT_EQ(page.source(), QUrl::fromLocalFile(QString::fromStdString(file.string())));
    control.As<IDtmActiveXControl>()->PrepareToRelease(&isOpen);
    delete widget;
}

TEST_F(LineDtmTest, SetsTheAddressesOfItsChildDtms)
{
    const ComPtr<ChildDtm> child = MakeObject<ChildDtm>(frame->Log(), u"child");
    child->address = u"5";
    frame->AddDtm({.systemTag = u"LT-0", .channelPath = LineDtm::ChannelPath(u"Line")}); // Skipped: no DTM object.
    frame->AddDtm({.systemTag = u"LT-1", .dtm = child->Identity(), .channelPath = LineDtm::ChannelPath(u"Line")});
    // This DTM has no channel path to the line, so it is not listed, and changing its address
    // below gives the result 1.
    frame->AddDtm({.systemTag = u"elsewhere"});
    const auto access = ComPtr<IUnknown>(line->Identity()).As<IAddressSettingAccess>();
    const ComPtr<DtmList> list = MakeObject<DtmList>();
    EXPECT_EQ(access->RegisterUI(list.Get()), S_OK);
    // The fields are identity, address, tag, device type and an empty manufacturer. Only LT-1
    // appears.
    EXPECT_EQ(list->rows, u"LT-1|5|LT-1|Transmitter||");

    const auto change = [&](const char16_t* systemTag, std::uint8_t address) {
        Bstr tag;
        // No expected result is 99, so a call that leaves the result unset fails the comparison.
        std::uint8_t result = 99;
        EXPECT_EQ(access->ChangeDtmAddress(Bstr(systemTag).Get(), address, tag.Out(), &result), S_OK);
        return std::pair(result, Text(tag));
    };
    EXPECT_EQ(change(u"LT-1", 7), std::pair(std::uint8_t{0}, Text(u"LT-1")));
    EXPECT_EQ(child->address, u"7");
    EXPECT_EQ(change(u"elsewhere", 7).first, 1);
    const ComPtr<ChildDtm> other = MakeObject<ChildDtm>(frame->Log(), u"other");
    frame->AddDtm({.systemTag = u"LT-2", .dtm = other->Identity(), .channelPath = LineDtm::ChannelPath(u"Line")});
    EXPECT_EQ(change(u"LT-2", 7).first, 2); // Address 7 belongs to another device.
    // The caller passes only a general text; the dialog must also name the reason for the refusal
    // just before.
    access->ShowMessage(Bstr(u"Not changed.").Get());
    EXPECT_NE(frame->WaitForCall(u"UserDialog").arguments.at(1).find(u"Another device has the address 7"), Text::npos);
    EXPECT_EQ(other->address, u"0");
    EXPECT_EQ(change(u"LT-1", 7).first, 0); // Accepted, because LT-1 already has address 7.
    // A refusal by the child itself gives the same result 2 as an address that is already taken.
    child->addressChange = ChildDtm::AddressChange::Rejected;
    EXPECT_EQ(change(u"LT-1", 8).first, 2);
    EXPECT_EQ(frame->CountUnreleasedReferences(), 0);
}

TEST_F(LineDtmTest, ShowsTheAddressesInAWindow)
{
    const ComPtr<ChildDtm> child = MakeObject<ChildDtm>(frame->Log(), u"child");
    child->address = u"5";
    frame->AddDtm({.systemTag = u"LT-1", .dtm = child->Identity(), .channelPath = LineDtm::ChannelPath(u"Line")});
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    ComPtr<IUnknown>(line->Identity()).As<IDtm>()->PrivateDialogEnabled(VARIANT_TRUE, &isAccepted);
    const auto control = ClassRegistry::Create(c_addressSettingControlProgId);
    Embed(control.As<IControlWindow>());
    Resize(widget->sizeHint().width(), widget->sizeHint().height());
    Show();
    frame->OpenControl(u"Line", control.As<IDtmActiveXControl>(), u"addresses",
                       u"<FDT xmlns='x-schema:DTMFunctionCallSchema.xml'/>");
    QTreeWidgetItem* row = Find<QTreeWidget>(1)->topLevelItem(0);
    ASSERT_TRUE(row);
    EXPECT_EQ(row->text(0), "5");
    EXPECT_TRUE(row->isSelected()); // The list selects its first row when it receives the focus.
    // The dialog belongs to the click, so the lambda fills it in while it is open. The checks that
    // follow see both the child and the visible row changed.
    ClickAndUseDialog(*Find<QPushButton>("Change Address"), [&](QDialog& dialog) {
        SavePicture("new address", &dialog);
        Enter(*dialog.findChild<QLineEdit*>(), "7");
    });
    EXPECT_EQ(child->address, u"7");
    EXPECT_EQ(row->text(0), "7");
    SavePicture("line");

    child->address = u"9"; // As if another user interface had changed the address.
    // The child was changed directly, so the list can learn of the new address only through this
    // event.
    ComPtr<IUnknown>(line->Identity()).As<IFdtEvents>()->OnChildParameterChanged(Bstr(u"LT-1").Get());
    // Looks the row up again, so that the test does not rely on the old item surviving the update.
    row = Find<QTreeWidget>(1)->topLevelItem(0);
    ASSERT_TRUE(row);
    EXPECT_EQ(row->text(0), "9");
    EXPECT_TRUE(row->isSelected());

    // While the line is in use, the list must be disabled. The wait allows for the change reaching
    // the window later.
    line->SetLineInUse(true);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !Find<QTreeWidget>(1)->isEnabled(); }));
    SavePicture("line in use");
    // The frame closes the control in the regular way before its window is deleted.
    EXPECT_TRUE(frame->CloseControl(u"addresses"));
    delete widget;
}
