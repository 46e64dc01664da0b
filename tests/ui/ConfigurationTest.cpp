// Uses the installed DTM to test the control that sets the multiplexer's address.
#include "fdt/DtmNotification.h"
#include "fdt/ITavrelAccess.h"
#include "fdt/IUpdateUI.h"
#include "fdt/UserInterfaces.h"
#include "tests/ui/InstalledControl.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QLabel>
#include <QPushButton>

using ConfigurationWindow = InstalledControl;

// Follows one window from the first proposal of an address through saving, a refused address and
// locking to its closing. The steps build on each other: the refused address is tried while 5 is
// stored, and the window is locked only after the error has gone.
TEST_F(ConfigurationWindow, SetsTheAddressOnlyWithoutCommunication)
{
    frame->GetEntry(u"T1").deviceType = u"Zorvik KX10 Multiplexer";
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    const auto access = frame->GetEntry(u"T1").dtm.As<ITavrelAccess>();
    VARIANT_BOOL result = VARIANT_FALSE;
    // The list offers 1 to 31, so a stored 0 has no entry. The window proposes 1 instead, and
    // because 1 is not stored yet, the icon for unsaved changes is shown before the user does
    // anything.
    access->SetDTMShortAddress(0, &result);
    OpenWindow(c_configurationControlProgId, c_configurationFunctionId);

    auto* addresses = Find<QComboBox>();
    EXPECT_EQ(addresses->count(), 31);
    EXPECT_EQ(addresses->currentText(), "1");
    EXPECT_TRUE(Find<QLabel>("The address of the multiplexer unit in range 1...31"));
    // Looks for a label with a picture beside the list, since the icon has no text to search for.
    const auto isUnsavedIconShown = [&] {
        for (const QLabel* each : addresses->parentWidget()->findChildren<QLabel*>())
            if (!each->pixmap().isNull()) return true;
        return false;
    };
    EXPECT_TRUE(isUnsavedIconShown());
    SavePicture("configuration");

    addresses->setCurrentText("5");
    EXPECT_TRUE(isUnsavedIconShown());
    Click(*Find<QPushButton>("Apply"));
    EXPECT_FALSE(isUnsavedIconShown());
    std::int16_t address = 0;
    // Reads the address back from the DTM, because the window would show 5 even if nothing had
    // been saved.
    access->GetDTMShortAddress(&address, &result);
    EXPECT_EQ(address, 5);
    Bstr parameters;
    frame->GetEntry(u"T1").dtm.As<IDtmParameter>()->GetParameters(nullptr, parameters.Out());
    // The tag contains the device type and the address, so saving the address must update it as
    // well.
    EXPECT_EQ(ValueOf(parameters.View(), u"//@fdt:tag"), u"Zorvik KX10 Multiplexer [5]");

    addresses->addItem("64"); // Not a valid address.
    addresses->setCurrentText("64");
    Click(*Find<QPushButton>("OK"));
    // After a failed save, OK must leave the window open with the change still marked as unsaved.
    EXPECT_TRUE(isUnsavedIconShown());
    const QLabel& error = *Find<QLabel>("Failed to save the address to the DTM!");
    EXPECT_TRUE(error.isVisible());
    EXPECT_EQ(GeometryOnPage(error).topLeft(), QPoint(137, 85));
    SavePicture("refused address");
    addresses->setCurrentText("5");
    Click(*Find<QPushButton>("Apply"));
    // The next successful save must remove the old error message.
    EXPECT_FALSE(error.isVisible());

    frame->AdvanceDtm(u"T1", DtmStage::CommunicationSet);
    // The window learns of the new state through notifications, so the test waits until all three
    // controls are locked.
    EXPECT_TRUE(QTest::qWaitFor([&] {
        return !addresses->isEnabled() && !Find<QPushButton>("OK")->isEnabled() &&
               !Find<QPushButton>("Apply")->isEnabled();
    }));
    const auto dtm = frame->GetEntry(u"T1").dtm.As<IDtm>();
    dtm->PrepareToReleaseCommunication(&result);
    // The DTM reports asynchronously that it is ready. Communication is released only after that
    // report.
    frame->WaitForCall(u"OnPreparedToReleaseCommunication(T1)");
    dtm->ReleaseCommunication(&result);
    EXPECT_TRUE(QTest::qWaitFor([&] { return addresses->isEnabled() && Find<QPushButton>("OK")->isEnabled(); }));
    Click(*Find<QPushButton>("Cancel"));
    // Cancel only asks the frame to close the window. The test then deletes the widget itself.
    frame->WaitForCall(u"CloseActiveXControlRequest(window 1");
    delete widget;
}

TEST_F(ConfigurationWindow, StaysLockedWhileTheDtmCanReachItsDevice)
{
    GoOnline();
    const auto updates = OpenWindow(c_configurationControlProgId, c_configurationFunctionId).As<IUpdateUI>();
    // True if even one of the controls is enabled, so a false result means that all three are
    // locked.
    const auto canBeUsed = [&] {
        return Find<QComboBox>()->isEnabled() || Button("OK").isEnabled() || Button("Apply").isEnabled();
    };
    EXPECT_FALSE(canBeUsed());
    // A notification about a received value says nothing about the lock and must not lift it.
    updates->UpdateUI(DtmNotification::ValueReceived, Variant(u"19").Get());
    EXPECT_FALSE(canBeUsed());

    // Waits for the connection first. Otherwise the wait for "Connected" to disappear could
    // succeed before the device was ever connected.
    EXPECT_TRUE(QTest::qWaitFor([&] { return FindVisible<QLabel>("Connected"); }));
    parent->AbortConnection();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !FindVisible<QLabel>("Connected"); }));
    // Losing the connection is not enough to unlock the window, because communication has not been
    // released.
    EXPECT_FALSE(canBeUsed());
    EXPECT_TRUE(frame->CloseControl(u"window 1"));
    delete widget;
}

// Another window may change the address while this window is hidden. A later click on OK must not undo that change.
TEST_F(ConfigurationWindow, ShowsTheCurrentAddressWhenShownAgain)
{
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    OpenWindow(c_configurationControlProgId, c_configurationFunctionId);
    const auto access = frame->GetEntry(u"T1").dtm.As<ITavrelAccess>();
    // Stores the address directly in the DTM, as another window would, and lets pending events run
    // after showing so that the list is up to date when it is checked.
    const auto changeWhileHidden = [&](std::int16_t address) {
        widget->hide();
        VARIANT_BOOL isStored = VARIANT_FALSE;
        access->SetDTMShortAddress(address, &isStored);
        widget->show();
        QCoreApplication::processEvents();
    };
    auto& addresses = *Find<QComboBox>();
    changeWhileHidden(12);
    EXPECT_EQ(addresses.currentText(), "12");
    addresses.setCurrentText("5");
    changeWhileHidden(13);
    EXPECT_EQ(addresses.currentText(), "5"); // Keeps the address that the user has selected.
    EXPECT_TRUE(frame->CloseControl(u"window 1"));
    delete widget;
}

TEST_F(ConfigurationWindow, LimitsTheHeightOfTheAddressList)
{
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    OpenWindow(c_configurationControlProgId, c_configurationFunctionId);
    auto& addresses = *Find<QComboBox>();
    addresses.showPopup();
    // The integer division drops the few pixels of the frame, which are less than a row.
    EXPECT_EQ(addresses.view()->height() / addresses.view()->sizeHintForRow(0), 16); // Shows 16 of the 64 addresses.
    // The open list is a window of its own, so a picture of the control would not contain it.
    SavePicture("open list", addresses.view()->window());
    addresses.hidePopup();
    EXPECT_TRUE(frame->CloseControl(u"window 1"));
    delete widget;
}

TEST_F(ConfigurationWindow, IgnoresTheMouseWheel)
{
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    OpenWindow(c_configurationControlProgId, c_configurationFunctionId);
    auto& addresses = *Find<QComboBox>();
    const QString before = addresses.currentText();
    // An angle of -120 is one notch downwards, which would select the next entry in an ordinary
    // combo box.
    QWheelEvent turn({5, 5}, addresses.mapToGlobal(QPointF(5, 5)), {}, {0, -120}, Qt::NoButton, Qt::NoModifier,
                     Qt::NoScrollPhase, false);
    QApplication::sendEvent(&addresses, &turn);
    EXPECT_EQ(addresses.currentText(), before);
    EXPECT_NE(addresses.focusPolicy(), Qt::WheelFocus); // The wheel must not take the focus from another field.
    EXPECT_TRUE(frame->CloseControl(u"window 1"));
    delete widget;
}
