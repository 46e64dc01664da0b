// Tests the libraries of the user interfaces, and the behaviour that all user interfaces share.
#include "fdt/UserInterfaces.h"
#include "tests/ui/InstalledControl.h"
#include "tests/ui/LibraryControl.h"

#include <QLabel>
#include <QTextBrowser>

using InstalledWindows = InstalledControl;
using LibraryWindows = LibraryControl;

// These ProgIDs must never change. Frames and other DTMs use them to create the user interfaces.
TEST(ControlLibraries, RegisterTheirClassesWithFixedProgIds)
{
    // Each pair holds a library file and the ProgID without a version. The loop appends ".1" to
    // get the versioned ProgID, so Onskor.UICtrl must be registered as Onskor.UICtrl.1 too.
    constexpr std::pair<std::u16string_view, std::u16string_view> c_controls[] = {
        {u"Onskor.so", u"Onskor.UICtrl"},
        {u"Pimbra.so", u"ZorvikKX20Mux.InstruListUI"},
        {u"Quenlo.so", u"ZorvikKX20Mux.ConfigUI"},
        {u"Adrovy.so", u"ZorvikSerialCommDTM.AddrSettingUI"},
        {u"Beltaro.so", u"Beltaro.DTMInformationView"}};
    for (const auto& [library, progId] : c_controls) {
        EXPECT_EQ(RegisterLibrary(library, LIBRARY_FOLDER), S_OK);
        const std::optional<GUID> id = ClassRegistry::FindByProgId(progId);
        // An assertion, not an expectation, because the next line dereferences the optional.
        ASSERT_TRUE(id) << ToUtf8(progId);
        EXPECT_EQ(ClassRegistry::GetVersionedProgId(*id), Text(progId) + u".1");
    }
}

TEST_F(InstalledWindows, ReleaseTheirDtmBeforeTheirWidgetsAreDeleted)
{
    constexpr std::pair<std::u16string_view, int> c_windows[] = {
        {c_onlineControlProgId, c_onlineFunctionId},
        {c_instrumentListControlProgId, c_instrumentListFunctionId},
        {c_configurationControlProgId, c_configurationFunctionId},
        {c_aboutControlProgId, c_aboutFunctionId}};
    for (const auto& [progId, function] : c_windows) {
        SCOPED_TRACE(ToUtf8(progId));
        // Each turn adds a new DTM under the same tag. This works because the turn before has
        // discarded its own.
        frame->AddDtm({.systemTag = u"T1", .dtm = ClassRegistry::Create(u"Tavrel.DTMCore"), .communication = parent});
        frame->AdvanceDtm(u"T1", DtmStage::Configured);
        const ComPtr<IUnknown> control = OpenWindow(progId, function);
        // The DTM goes while the control and its widget still exist. If the widget were deleted
        // first, the wait below could not show a reference that the window keeps until its
        // deletion.
        frame->DiscardDtm(u"T1");
        EXPECT_TRUE(WaitUntilUnloadable());
        delete widget;
    }
}

// DTMs from other vendors may return Windows paths, which contain backslashes and are not case-sensitive.
TEST_F(LibraryWindows, ShowFilesWithWindowsPaths)
{
    QPixmap picture(20, 20);
    picture.fill(Qt::red);
    // The files are saved as Device.png and About.html, but the DTM below names device.png and
    // about.html. They are found only if the case of the name is ignored.
    ASSERT_TRUE(picture.save(QString::fromStdString(Settings::HomeFolder() / "Device.png")));
    std::ofstream(Settings::HomeFolder() / "About.html") << "Tells about itself";
    // Builds the Windows form of a local path: /tmp/x becomes C:/tmp/x, and then C:\tmp\x.
    Text folder = u"C:" + Files::ToText(Settings::HomeFolder());
    std::ranges::replace(folder, u'/', u'\\');

    const ComPtr<SmallDtm<>> dtm = MakeObject<SmallDtm<>>();
    dtm->items = {{u"DeviceImagePath", Variant(folder + u"\\device.png")},
                  {u"CompanyLogoPath", Variant(folder + u"\\device.png")},
                  {u"DTMABOUT_HTML", Variant(folder + u"\\about.html")}};
    EXPECT_EQ(Open(u"Quenlo.so", c_configurationControlProgId, dtm), S_OK);
    // The device image and the company logo name the same file, so two labels must show it. The
    // pixmaps are converted to images because QPixmap has no comparison of contents.
    EXPECT_EQ(std::ranges::count_if(FindAll<QLabel>(),
                                    [&](const QLabel* each) { return each->pixmap().toImage() == picture.toImage(); }),
              2);
    Close();
    EXPECT_EQ(Open(u"Beltaro.so", c_aboutControlProgId, dtm), S_OK);
    EXPECT_EQ(Find<QTextBrowser>()->toPlainText(), "Tells about itself");
    Close();
}
