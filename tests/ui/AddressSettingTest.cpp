// Tests the control that lists the DTMs of the devices on a serial port and changes their polling addresses.
#include "fdt/DtmNotification.h"
#include "fdt/IAddressSettingAccess.h"
#include "fdt/IAddressSettingUICallback.h"
#include "fdt/UserInterfaces.h"
#include "tests/ui/LibraryControl.h"

#include <QHeaderView>
#include <QLabel>
#include <QPushButton>
#include <QTreeWidget>

namespace {

// Simulates the DTM of a serial port. Add() adds a DTM to the list that the user sees. When the user changes an address
// in this list, `onChange` returns the simulated DTM's answer.
class PortDtm final : public SmallDtm<IAddressSettingAccess>
{
public:
    PortDtm()
    {
        // The tests find buttons and labels by these texts.
        info = u"<DTMInfo state='Configured' name='Port' userLevel='maintenance'/>";
        texts = {{u"BUTTON_CHANGE_ADDRESS", u"Change Address of the Selected Device"},
                 {u"BUTTON_OK", u"OK"},
                 {u"BUTTON_CANCEL", u"Cancel"},
                 {u"CHANGE_ADDRESS_DESCRIPTION", u"New polling address:"},
                 {u"CHANGE_ADDRESS_ERRORINFO_RANGE_FOR_KX10", u"Use an address from 1 to 31, please."},
                 {u"DTM_LIST_ADDRESS", u"Address"},
                 {u"DTM_LIST_TAG", u"Tag"}};
    }

    // What the simulated DTM reports after an address change. With result 0, the list shows the
    // new address and `tag`. With result 1, it removes the row and sends a message to the DTM.
    struct Answer
    {
        std::uint8_t result;
        Text tag;
    };
    // Runs within RegisterUI(), so a test can fill the list while the control is still opening.
    std::function<void()> onRegister = [] {};
    std::function<Answer()> onChange; // Called by ChangeDtmAddress().
    // A log with one line for each address change, help request and message, in the order of the
    // calls.
    Text calls;

    // Takes exactly five texts, beginning with the identity, the address and the tag. The Bstr
    // objects must live until AddDtm() returns, as it receives only their pointers.
    HRESULT Add(std::initializer_list<std::u16string_view> dtm) const
    {
        const std::vector<Bstr> row(dtm.begin(), dtm.end());
        return m_list->AddDtm(row[0].Get(), row[1].Get(), row[2].Get(), row[3].Get(), row[4].Get());
    }
    void Clear() const { EXPECT_EQ(m_list->ClearDtmList(), S_OK); }
    void Fill() const
    {
        // Clearing first lets Fill() run repeatedly without adding rows twice.
        Clear();
        EXPECT_EQ(Add({u"id-1", u"5", u"T1", u"zorvik kx20 multiplexer", u"Z"}), S_OK);
        EXPECT_EQ(Add({u"id-2", u"12", u"T2", u"Other", u"M"}), S_OK);
    }
    // The DTM and the control refer to each other, so one side has to let go before both can be
    // deleted.
    void ReleaseList() { m_list = nullptr; }

    HRESULT registrationResult = S_OK;
    // A std::weak_ptr to this object expires when the DTM is deleted.
    const std::shared_ptr<bool> lifetime = std::make_shared<bool>();

private:
    HRESULT RegisterUI(IDispatch* control) override
    {
        // A rejected registration neither stores the list nor calls `onRegister`.
        if (Failed(registrationResult)) return registrationResult;
        // Must come before `onRegister`, because Fill() already uses the list.
        m_list = ComPtr<IDispatch>(control).As<IAddressSettingUICallback>();
        onRegister();
        return S_OK;
    }
    HRESULT ChangeDtmAddress(BSTR identity, std::uint8_t address, BSTR* tag, std::uint8_t* result) override
    {
        // Logged before `onChange` runs, because that function may close the window.
        calls += ToText(identity) + u"=" + NumberToText(address) + u"\n";
        const Answer answer = onChange();
        *result = answer.result;
        // The qualifier is needed because the struct Answer hides the base class function of the
        // same name.
        return SmallDtm::Answer(answer.tag, tag);
    }
    HRESULT OpenOnlineHelp(BSTR topic) override
    {
        calls += u"help " + ToText(topic) + u"\n";
        return S_OK;
    }
    HRESULT GetInfoText(BSTR* text) override { return SmallDtm::Answer(u"COM 3", text); }
    HRESULT IsPrivateDialogEnabled(VARIANT_BOOL* enabled) override { return SmallDtm::Answer(true, enabled); }
    HRESULT ShowMessage(BSTR message) override
    {
        calls += ToText(message) + u"\n";
        return S_OK;
    }

    ComPtr<IAddressSettingUICallback> m_list;
};

struct AddressSetting : LibraryControl
{
    void OpenList()
    {
        // Must be set before Open(), which registers the control with the DTM.
        dtm->onRegister = [this] { dtm->Fill(); };
        ASSERT_EQ(Open(u"Adrovy.so", c_addressSettingControlProgId, dtm), S_OK);
        list = Find<QTreeWidget>(1); // The first tree is the navigation area.
        changeButton = Find<QPushButton>("Change Address of the Selected Device");
    }
    ~AddressSetting() override
    {
        dtm->ReleaseList();
        // Some tests close or delete the widget themselves.
        if (widget) Close();
    }

    // Returns the address and the tag of each row, for example "5 T1".
    std::vector<std::string> Rows() const
    {
        std::vector<std::string> rows;
        for (int i = 0; i < list->topLevelItemCount(); ++i)
            rows.push_back((list->topLevelItem(i)->text(0) + " " + list->topLevelItem(i)->text(1)).toStdString());
        return rows;
    }
    void Select(const char* tag) const
    {
        // The rectangle of an item is relative to the viewport, so the click must go there. The
        // tag is in column 1.
        QTest::mouseClick(list->viewport(), Qt::LeftButton, {},
                          list->visualItemRect(list->findItems(tag, Qt::MatchExactly, 1).value(0)).center());
    }
    static void EnterAddress(QDialog& dialog, const char* address)
    {
        // The old address is selected, so typing replaces it.
        QTest::keyClicks(dialog.findChild<QLineEdit*>(), address);
        QTest::keyClick(dialog.findChild<QLineEdit*>(), Qt::Key_Return);
    }
    // Also empties the log, so each check sees only the calls since the last one.
    Text TakeCalls() const { return std::exchange(dtm->calls, {}); }

    const ComPtr<PortDtm> dtm = MakeObject<PortDtm>();
    QTreeWidget* list = nullptr;
    QPushButton* changeButton = nullptr;
};
using Texts = std::vector<std::string>;

} // namespace

TEST_F(AddressSetting, ChangesTheAddressOfTheSelectedDtm)
{
    OpenList();
    EXPECT_TRUE(Find<QLabel>("COM 3"));
    EXPECT_TRUE(list->hasFocus());
    EXPECT_EQ(GeometryOnPage(*list).topLeft(), QPoint(11, 11));
    Resize(638, 530); // The page is designed for a window of this size.
    // Lets Qt process the pending layout events before the positions are read.
    QTest::qWait(0);
    EXPECT_EQ(GeometryOnPage(*changeButton).topLeft(), QPoint(11, 354));
    EXPECT_GE(changeButton->width(), changeButton->sizeHint().width());
    const QPoint tagHeader(list->header()->sectionViewportPosition(1) + 10, 5);
    // The first click sorts by tag and the second reverses the order, so T2 comes before T1.
    for (int i = 0; i < 2; ++i)
        QTest::mouseClick(list->header()->viewport(), Qt::LeftButton, {}, tagHeader);
    EXPECT_EQ(Rows(), (Texts{"12 T2", "5 T1"}));

    Select("T1");
    SavePicture("addresses");
    dtm->onCall = [this] { dtm->Fill(); }; // The DTM may replace all rows during each call.
    dtm->onChange = [] { return PortDtm::Answer{0, u"N1"}; };
    ClickAndUseDialog(*changeButton, [&](QDialog& dialog) {
        EXPECT_EQ(dialog.size(), QSize(278, 119));
        EXPECT_EQ(dialog.findChildren<QPushButton*>().value(0)->geometry(), QRect(34, 81, 100, 28));
        EXPECT_EQ(dialog.findChildren<QPushButton*>().value(1)->geometry(), QRect(144, 81, 100, 28));
        EXPECT_EQ(dialog.findChild<QLineEdit*>()->selectedText(), "5");
        // The upper limit depends on the device: 63 is accepted for T1, while 32 is refused for T2
        // below.
        EnterAddress(dialog, "63");
    });
    dtm->onCall = [] {};
    EXPECT_EQ(TakeCalls(), u"id-1=63\n");
    // Fill() has replaced the rows and set id-1 back to address 5, so the result must have been
    // written to the new row of this DTM.
    EXPECT_EQ(Rows(), (Texts{"63 N1", "12 T2"}));
    EXPECT_EQ(list->header()->sortIndicatorSection(), -1); // The DTM refilled the list, which resets the sorting.

    Select("T2");
    dtm->onChange = [] { return PortDtm::Answer{1, {}}; };
    ClickAndUseDialog(*changeButton, [&](QDialog& dialog) {
        // An address that is out of range leaves the dialog open and shows the reason in place of
        // the prompt.
        EnterAddress(dialog, "32");
        EXPECT_TRUE(dialog.isVisible());
        EXPECT_EQ(dialog.findChildren<QLabel*>().value(0)->text(), "Use an address from 1 to 31, please.");
        SavePicture("change address", &dialog);
        // The field does not accept the letter, so the address is 31, the highest one allowed
        // here.
        EnterAddress(dialog, "x31");
    });
    EXPECT_EQ(TakeCalls(), u"id-2=31\nThe DTM has been removed.\n");
    EXPECT_EQ(Rows(), (Texts{"63 N1"}));
    // The selected row is gone, so there is no DTM whose address could be changed.
    EXPECT_FALSE(changeButton->isEnabled());

    Select("N1");
    EXPECT_TRUE(changeButton->isEnabled());
    // Only the button depends on this flag. The list stays usable until the DTM goes online. Both
    // notifications take effect later, hence the waiting.
    dtm->Notify(DtmNotification::DtmInfoChanged, u"<DTMInfo isPrivateDialogEnabled='0'/>");
    EXPECT_TRUE(QTest::qWaitFor([&] { return !changeButton->isEnabled(); }));
    EXPECT_TRUE(list->isEnabled());
    dtm->Notify(DtmNotification::DtmInfoChanged, u"<DTMInfo state='Online'/>");
    EXPECT_TRUE(QTest::qWaitFor([&] { return !list->isEnabled(); }));
    // The DTM has no text for this key, so the button shows the key itself.
    Click(*Find<QPushButton>("##BUTTON_CLOSE"));
    EXPECT_EQ(dtm->closeRequests, std::vector<Text>{u"window 1"});
}

TEST_F(AddressSetting, DoesNotChangeTheAddressOfADtmRemovedFromTheList)
{
    OpenList();
    Select("T1");
    ClickAndUseDialog(*changeButton, [&](QDialog& dialog) {
        QTest::keyClicks(dialog.findChild<QLineEdit*>(), "7");
        Click(*dialog.findChildren<QPushButton*>().value(1)); // Cancel.
        EXPECT_FALSE(dialog.isVisible());
    });
    // The DTM must not be called, because T1 already has address 5.
    ClickAndUseDialog(*changeButton, [&](QDialog& dialog) { EnterAddress(dialog, "5"); });
    Select("T1");
    ClickAndUseDialog(*changeButton, [&](QDialog& dialog) {
        // The DTM that the dialog was opened for disappears, and another one takes its place with
        // the same address. The entered 7 must not reach id-2.
        dtm->Clear();
        EXPECT_EQ(dtm->Add({u"id-2", u"5", u"T2", u"Other", u"M"}), S_OK);
        // An address that is not a number is refused and adds no row.
        EXPECT_EQ(dtm->Add({u"id-3", u"none", u"T3", u"Other", u"M"}), E_FAIL);
        EnterAddress(dialog, "7");
    });
    EXPECT_EQ(TakeCalls(), u"");
    EXPECT_EQ(Rows(), (Texts{"5 T2"}));

    // The frame application closes the window while the DTM changes the address.
    dtm->onChange = [&]() -> PortDtm::Answer {
        // The control must cope with the loss of its window before the answer arrives, although
        // that answer reports success.
        Close();
        return {0, u"N2"};
    };
    Select("T2");
    const QPointer<QWidget> page = list;
    ClickAndUseDialog(*changeButton, [&](QDialog& dialog) { EnterAddress(dialog, "7"); });
    EXPECT_EQ(TakeCalls(), u"id-2=7\n");
    // The page may be deleted only after the call has returned. The QPointer becomes null at that
    // moment.
    EXPECT_TRUE(QTest::qWaitFor([&] { return !page; }));
}

TEST_F(AddressSetting, CanBeClosedDuringEachCallToTheDtmWhileOpening)
{
    // Adds the registration to the calls during which the window is closed.
    dtm->onRegister = [this] { dtm->onCall(); };
    CloseDuringEachDtmCall(u"Adrovy.so", c_addressSettingControlProgId, dtm);
}

TEST_F(AddressSetting, CanBeClosedWhileTheDialogReadsItsTexts)
{
    OpenList();
    Select("T1");
    const QPointer<QWidget> page = list;
    // The widget disappears while the click is still being handled, before the dialog has all its
    // texts.
    dtm->onCall = [this] { delete widget; };
    Click(*changeButton);
    // The deletion must not be repeated by later calls to the DTM.
    dtm->onCall = [] {};
    EXPECT_TRUE(QTest::qWaitFor([&] { return !page; }));
}

TEST_F(AddressSetting, FailsToOpenIfTheDtmRejectsIt)
{
    dtm->registrationResult = E_FAIL;
    // The DTM's own error code must reach the caller, and the DTM must not count the failed
    // control as open.
    EXPECT_EQ(Open(u"Adrovy.so", c_addressSettingControlProgId, dtm), E_FAIL);
    EXPECT_FALSE(dtm->HasOpenControls());
    delete widget;
    const ComPtr<SmallDtm<>> other = MakeObject<SmallDtm<>>();
    // This DTM does not implement IAddressSettingAccess, so the control cannot work with it.
    EXPECT_EQ(Open(u"Adrovy.so", c_addressSettingControlProgId, other), E_POINTER);
    EXPECT_FALSE(other->HasOpenControls());
    delete widget;
}

TEST_F(AddressSetting, ReleasesTheDtmBeforeTheWidgetIsDeleted)
{
    // Uses its own DTM, because the fixture holds a reference to `dtm` that would keep that one
    // alive.
    ComPtr<PortDtm> other = MakeObject<PortDtm>();
    const std::weak_ptr<bool> lifetime = other->lifetime;
    EXPECT_EQ(Open(u"Adrovy.so", c_addressSettingControlProgId, other), S_OK);
    other->ReleaseList();
    VARIANT_BOOL answer = VARIANT_FALSE;
    // The control must give up its references to the DTM here, not when the widget is deleted.
    EXPECT_EQ(control.As<IDtmActiveXControl>()->PrepareToRelease(&answer), S_OK);
    other = nullptr;
    // The test has just dropped its own reference, so the DTM is gone although the widget still
    // exists.
    EXPECT_TRUE(lifetime.expired());
    delete widget;
}
