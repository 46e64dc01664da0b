/*
 * Shows one event of the multiplexer's event log at a time and lets the user acknowledge it or
 * reset the device. A click or the opening of the page sends a request to the DTM, and an accepted
 * request disables the buttons through m_isWaitingForResponse. The answer arrives later in
 * UpdateUI(), which fills the fields and enables the buttons again. The constructors create the
 * widgets without their translated texts, so UpdateTexts() must run before the page is shown, and
 * again after a language change.
 */
#include "ui/online/ReadEventLogView.h"

#include "common/Conversions.h"
#include "fdt/DtmNotification.h"
#include "platform/Xml.h"
#include "ui/framework/Metrics.h"
#include "ui/framework/PushButton.h"
#include "ui/framework/QtText.h"
#include "ui/framework/TextProvider.h"
#include "ui/framework/UIController.h"

#include <QGroupBox>
#include <QLineEdit>

#include <algorithm>

// This is both the minimum size of the content and the size from which resizeEvent() measures the
// extra width.
static constexpr QSize c_naturalSize(525, 333);
// The common right edge of all field labels, in pixels, unlike the dialog units used for the
// fields.
static constexpr int c_labelEnd = 186;

CReadEventLogView::CReadEventLogView(ComPtr<ITavrelAccess> dtm) : m_dtm(std::move(dtm))
{
    GetContentWidget().setMinimumSize(c_naturalSize);
    AddGroup(DialogUnitsToPixels(10, 8, 340, 196), u"RELVIEW_TITLE", u"Read Event Log");
    m_eventCount =
        AddField(18, DialogUnitsToPixels(128, 28, 58, 14), u"RELVIEW_EVENTNUM_TITLE", u"Number of events in queue:");
    AddGroup(DialogUnitsToPixels(18, 49, 324, 146), u"RELVIEW_CURRENTEVENTLOG_TITLE", u"Current Event Log");
    constexpr int c_left = 30;
    m_eventNumber =
        AddField(c_left, DialogUnitsToPixels(128, 66, 58, 14), u"RELVIEW_LOGEVENTNUM_TITLE", u"Log event number:");
    m_time = AddField(c_left, DialogUnitsToPixels(128, 89, 58, 14), u"RELVIEW_TIME_TITLE", u"Time:");
    m_loopNumber = AddField(c_left, DialogUnitsToPixels(128, 110, 58, 14), u"RELVIEW_LOOPNUM_TITLE", u"Loop number:");
    m_logText =
        AddField(c_left, DialogUnitsToPixels(128, 132, 204, 14), u"RELVIEW_LOGEVENTTEXT_TITLE", u"Log event text:");
    // AddField() does not register its fields for stretching. Only the log text is added here,
    // because it can be long, and the short number fields keep their width.
    m_minimumWidths.emplace_back(m_logText, m_logText->width());
    m_eventCount->setText("0");
    m_eventNumber->setText("0");

    QLabel* unit = CreatePlainTextLabel(&GetContentWidget());
    unit->setText("s");
    // Placed relative to the time field, which is not stretched, so the unit stays beside it when
    // the window grows.
    unit->setGeometry(m_time->geometry().right() + 10, m_time->y(), 20, m_time->height());
    auto* line = new QFrame(&GetContentWidget());
    line->setFrameStyle(QFrame::HLine | QFrame::Sunken);
    line->setGeometry(DialogUnitsToPixels(25, 159, 309, 1));
    m_minimumWidths.emplace_back(line, line->width());

    m_resetButton = AddButton(DialogUnitsToPixels(162, 167, 81, 20), u"RELVIEW_RESET", u"Reset", [this] {
        VARIANT_BOOL isAccepted = VARIANT_FALSE;
        // If the call fails or is not accepted, no answer will follow, so the buttons must stay
        // usable. Otherwise the wait continues until ResetHasEnded arrives and the next event has
        // been read.
        SetWaitingForResponse(m_dtm && Succeeded(m_dtm->ResetMuxDevice(&isAccepted)) && isAccepted == VARIANT_TRUE);
    });
    // The lambda reads m_lastEventNumber at the time of the click, so it acknowledges the event
    // that is shown then.
    m_acknowledgeButton = AddButton(DialogUnitsToPixels(251, 167, 81, 20), u"RELVIEW_ACKNOWLEDGE", u"Acknowledge",
                                    [this] { RequestEvent(m_lastEventNumber); });
}

// There is no room for the Clear All button, so move Reset and Acknowledge to the left.
CReadEventLogView2::CReadEventLogView2(ComPtr<ITavrelAccess> dtm) : CReadEventLogView(std::move(dtm))
{
    constexpr std::uint8_t c_allEvents = 17; // This event number acknowledges all events.
    AddButton(m_acknowledgeButton->geometry(), u"RELVIEW_CLEAR_ALL", u"Clear All",
              [this] { RequestEvent(c_allEvents); });
    // Measure the distance before moving either button. In dialog units, Reset is at 162 and
    // Acknowledge at 251, which is 89 apart, so Reset goes to about 73 and Acknowledge to about
    // 162. Clear All was created first because it takes over the old place of Acknowledge.
    const int step = m_acknowledgeButton->x() - m_resetButton->x();
    m_resetButton->move(m_resetButton->x() - step, m_resetButton->y());
    m_acknowledgeButton->move(m_acknowledgeButton->x() - step, m_acknowledgeButton->y());
}

// The page

QGroupBox* CReadEventLogView::AddGroup(const QRect& place, std::u16string_view titleKey,
                                       std::u16string_view defaultText)
{
    auto* group = new QGroupBox(&GetContentWidget());
    group->setGeometry(place);
    m_minimumWidths.emplace_back(group, place.width());
    // Qt treats an ampersand in group and button titles as a shortcut mark, so these texts are
    // escaped, unlike those of the plain text labels.
    m_translatedTexts.push_back(
        {Text(titleKey), Text(defaultText), [group](auto text) { group->setTitle(EscapeButtonText(text)); }});
    return group;
}

QLineEdit* CReadEventLogView::AddField(int labelLeft, const QRect& fieldPlace, std::u16string_view labelKey,
                                       std::u16string_view defaultText)
{
    QLabel* label = CreatePlainTextLabel(&GetContentWidget());
    label->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    // The width makes every label end at c_labelEnd: a label at 18 is 168 pixels wide, and one at
    // 30 is 156.
    label->setGeometry(labelLeft, fieldPlace.y(), c_labelEnd - labelLeft, fieldPlace.height());
    auto* field = new QLineEdit(&GetContentWidget());
    // One translation serves both widgets, so that a screen reader announces the field with the
    // text of its label.
    m_translatedTexts.push_back({Text(labelKey), Text(defaultText), [label, field](auto text) {
                                     label->setText(ToQt(text));
                                     field->setAccessibleName(ToQt(text));
                                 }});
    field->setReadOnly(true);
    field->setFocusPolicy(Qt::ClickFocus); // The user can still select and copy the text.
    // Without the usual background, the field does not look as if it could be edited.
    QPalette colors;
    colors.setColor(QPalette::Base, Qt::transparent);
    field->setPalette(colors);
    field->setGeometry(fieldPlace);
    return field;
}

QPushButton* CReadEventLogView::AddButton(const QRect& place, std::u16string_view textKey,
                                          std::u16string_view defaultText, std::function<void()> onClick)
{
    auto* button = new PushButton(&GetContentWidget());
    button->setGeometry(place);
    connect(button, &QPushButton::clicked, this, [this, onClick = std::move(onClick)] {
        // Keep this view alive, because the window may be closed while `onClick` calls the DTM.
        const CUIController::DeletionGuard guard(*GetUIController());
        onClick();
    });
    // UpdateButtons() goes through this list, so each button created here is disabled during a
    // request, including Clear All.
    m_buttons.push_back(button);
    m_translatedTexts.push_back(
        {Text(textKey), Text(defaultText), [button](auto text) { button->setText(EscapeButtonText(text)); }});
    return button;
}

void CReadEventLogView::UpdateTexts()
{
    for (const TranslatedText& part : m_translatedTexts) {
        const Text text = GetTextResource() ? GetTextResource()->GetText(part.key) : Text();
        // An empty text, or the key with ## in front, means that there is no translation. For
        // example, ##RELVIEW_RESET is replaced by Reset.
        part.setText(text.empty() || text == u"##" + part.key ? part.defaultText : text);
    }
}

void CReadEventLogView::resizeEvent(QResizeEvent* event)
{
    CApplicationViewBase::resizeEvent(event);
    constexpr int c_margin = 15;
    // At a content width of 640, each registered part grows by 640 - 15 - 525 = 100 pixels. Below
    // 540 the result would be negative, so the parts keep their original width.
    const int more = std::max(0, GetContentWidget().width() - c_margin - c_naturalSize.width());
    for (const auto& [part, width] : m_minimumWidths)
        part->resize(width + more, part->height());
}

// Requests and responses

void CReadEventLogView::OnActivate()
{
    CApplicationViewBase::OnActivate();
    // Nothing is requested while an answer is pending or editing is not possible.
    // COnlineEditModel::OnConnected() calls this function again if the page is open when the
    // device connects.
    if (!m_isWaitingForResponse && GetUIController()->IsEditable()) RequestEvent(0);
}

void CReadEventLogView::RequestEvent(std::uint8_t eventToAcknowledge)
{
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    SetWaitingForResponse(m_dtm && Succeeded(m_dtm->ReadEventLog(eventToAcknowledge, &isAccepted)) &&
                          isAccepted == VARIANT_TRUE);
}

void CReadEventLogView::SetWaitingForResponse(bool isWaiting)
{
    // The flag must change before UpdateButtons(), which reads it.
    m_isWaitingForResponse = isWaiting;
    UpdateButtons();
}

void CReadEventLogView::StopWaitingForResponse() { SetWaitingForResponse(false); }

void CReadEventLogView::UpdateControlStates()
{
    CApplicationViewBase::UpdateControlStates();
    // Whether the page can be edited may change without any request, for example when the device
    // goes offline, so the buttons are updated here too.
    UpdateButtons();
}

void CReadEventLogView::UpdateButtons()
{
    // Without a controller, the buttons stay disabled.
    const bool canBeUsed = !m_isWaitingForResponse && GetUIController() && GetUIController()->IsEditable();
    // Qt moves the focus away from a button that is disabled, so m_focus has to preserve it across
    // the request.
    m_focus.KeepFocusDuring(*this, [&] {
        for (QPushButton* button : m_buttons)
            button->setEnabled(canBeUsed);
    });
}

void CReadEventLogView::UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText)
{
    if (notificationCode == DtmNotification::ResetHasEnded) {
        // The number belongs to an event from before the reset and must not be acknowledged any
        // more. RequestEvent() then decides whether the page keeps waiting.
        m_lastEventNumber = 0;
        return RequestEvent(0);
    }
    if (notificationCode != DtmNotification::EventLogRead) return;
    try {
        ShowLogEvent(notificationText);
    } catch (...) {
        // The DTM rejected the request, so `notificationText` does not contain an event. Keep showing the old event.
    }
    // Reached whether or not the event could be shown, since either way the answer has arrived.
    SetWaitingForResponse(false);
}

void CReadEventLogView::ShowLogEvent(std::u16string_view xml)
{
    const XmlNode event = LoadXml(xml).document.SelectOne(u"//EventLog");
    const auto value = [&](std::u16string_view name) { return event.AttributeValue(name).value_or(Text()); };
    // Converted before any field is changed, so that an exception here leaves the old event
    // completely visible.
    m_lastEventNumber = CConversions::to_uchar(value(u"logEventNumber"));
    m_eventCount->setText(ToQt(value(u"numberOfEvents")));
    m_eventNumber->setText(ToQt(value(u"logEventNumber")));
    m_time->setText(ToQt(value(u"time")));
    m_loopNumber->setText(ToQt(value(u"loopNumber")));
    m_logText->setText(ToQt(value(u"logText")));
    // setText() puts the cursor at the end, which would scroll a long text out of view at its
    // beginning.
    m_logText->setCursorPosition(0);
}
