#include "ui/online/FdtDatePickerControl.h"

#include "platform/Clock.h"
#include "ui/framework/QtText.h"
#include "ui/framework/UIController.h"
#include "ui/framework/controls/EntryField.h"
#include "ui/framework/controls/ValidatorFactory.h"
#include "ui/framework/views/AutoFlag.h"
#include "ui/online/DateEntry.h"

#include <QAction>
#include <QCalendarWidget>
#include <QClipboard>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QPainter>
#include <QRegularExpression>
#include <QScreen>
#include <QStyleOption>

#include <algorithm>

// Draws a drop-down arrow for the calendar button.
static QIcon DrawArrow(const QWidget& field)
{
    constexpr int c_size = 16;
    QPixmap picture(QSize(c_size, c_size) * field.devicePixelRatio());
    picture.setDevicePixelRatio(field.devicePixelRatio());
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    QStyleOption option;
    option.initFrom(&field);
    option.rect = QRect(4, 4, c_size - 8, c_size - 8);
    field.style()->drawPrimitive(QStyle::PE_IndicatorArrowDown, &option, &painter, &field);
    return picture;
}

// The text field of the control. DateEntry interprets the text that the user types.
class CFdtDatePickerControl::Field final : public EntryField
{
public:
    explicit Field(CFdtDatePickerControl& row);

    // Returns an invalid date if the user has not entered a complete date.
    QDate GetDate() const { return m_entry.GetDate(); }
    void ShowDate(QDate date)
    {
        m_dateBeforeEdit = date;
        m_entry.SetDate(date);
        ShowEntry(false);
    }
    void SetLocked(bool locked)
    {
        EntryField::SetLocked(locked);
        m_calendarButton->setVisible(!locked);
    }

private:
    // Typing something and deleting it again does not count as a change.
    bool IsChanged() const { return m_entry.HasTypedText() || m_entry.GetDate() != m_dateBeforeEdit; }
    void ShowEntry(bool isModified);
    void SelectPart(int part)
    {
        m_entry.SelectPart(part);
        ShowEntry(isModified());
    }
    void EnterText(const QString& text)
    {
        m_entry.EnterText(text);
        ShowEntry(isModified() || IsChanged());
    }
    void PasteDate(const QString& text);
    void OpenCalendar();
    void PickDate(QDate date);

    void keyPressEvent(QKeyEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override
    {
        if (!event->commitString().isEmpty()) EnterText(event->commitString());
    }
    void mouseReleaseEvent(QMouseEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;
    void changeEvent(QEvent* event) override
    {
        EntryField::changeEvent(event);
        if (event->type() == QEvent::PaletteChange) m_calendarButton->setIcon(DrawArrow(*this));
    }
    void contextMenuEvent(QContextMenuEvent* event) override
    {
        selectAll(); // Commands such as Copy apply to the selected text, so select the complete date first.
        EntryField::contextMenuEvent(event);
    }

    DateEntry m_entry{locale()};
    QDate m_dateBeforeEdit; // The date in the field before the user changed it.
    QAction* const m_calendarButton;
    QCalendarWidget* m_calendar = nullptr; // Created on first use.
};

CFdtDatePickerControl::Field::Field(CFdtDatePickerControl& row)
    : EntryField(row),
      m_calendarButton(addAction(DrawArrow(*this), TrailingPosition))
{
    connect(this, &QLineEdit::textEdited, this, [this](const QString& text) { PasteDate(text); });
    connect(m_calendarButton, &QAction::triggered, this, [this] { OpenCalendar(); });
}

void CFdtDatePickerControl::Field::ShowEntry(bool isModified)
{
    setText(m_entry.GetText());
    setModified(isModified);
    const int part = m_entry.GetSelectedPart();
    if (hasFocus())
        setSelection(static_cast<int>(m_entry.GetPartStart(part)), static_cast<int>(m_entry.GetPartText(part).size()));
}

// Accepts ISO dates and dates in the format of the locale.
void CFdtDatePickerControl::Field::PasteDate(const QString& text)
{
    const QString pasted = text.trimmed();
    const QDate date = QDate::fromString(pasted, Qt::ISODate);
    m_entry.SelectPart(m_entry.GetSelectedPart());
    if (date.isValid())
        m_entry.SetDate(date);
    else if (!pasted.isEmpty())
        m_entry.EnterText(pasted);
    ShowEntry(!pasted.isEmpty() || IsChanged());
}

void CFdtDatePickerControl::Field::keyPressEvent(QKeyEvent* event)
{
    const int key = event->key();
    if (event->matches(QKeySequence::Copy) || event->matches(QKeySequence::Cut))
        return QGuiApplication::clipboard()->setText(text());
    if (isReadOnly()) return EntryField::keyPressEvent(event);
    if (selectedText() == text()) m_entry.SelectPart(0); // The whole date is selected, so start with the first part.
    if (IsPrintableKey(*event)) return EnterText(event->text());
    if (key == Qt::Key_F4 || (key == Qt::Key_Down && event->modifiers() & Qt::AltModifier)) return OpenCalendar();
    switch (key) {
    case Qt::Key_Backspace:
    case Qt::Key_Delete:
        m_entry.RemoveLastCharacter();
        return ShowEntry(IsChanged());
    case Qt::Key_Up:
    case Qt::Key_Down:
        m_entry.AddToSelectedPart(key == Qt::Key_Up ? 1 : -1);
        return ShowEntry(IsChanged());
    case Qt::Key_Left:
    case Qt::Key_Right:
        m_entry.MoveSelection((key == Qt::Key_Right) == text().isRightToLeft() ? -1 : 1);
        return ShowEntry(isModified());
    case Qt::Key_Home:
        return SelectPart(0);
    case Qt::Key_End:
        return SelectPart(2);
    default:
        if (event->matches(QKeySequence::Paste))
            selectAll();
        else if (event->modifiers() & Qt::ControlModifier && !event->matches(QKeySequence::SelectAll))
            return event->ignore(); // Shortcuts like Ctrl+D would delete text without updating the date in m_entry.
        EntryField::keyPressEvent(event);
    }
}

// Selects the clicked part of the date (day, month or year). A click outside the text selects the first part.
void CFdtDatePickerControl::Field::mouseReleaseEvent(QMouseEvent* event)
{
    if (event->button() != Qt::LeftButton) return;
    EntryField::mouseReleaseEvent(event);
    const bool isOnText = std::abs(event->position().x() - cursorRect().center().x()) <= fontMetrics().height() / 2;
    int part = isOnText ? 2 : 0;
    while (part > 0 && cursorPosition() < m_entry.GetPartStart(part))
        --part;
    SelectPart(part);
}

// Selects the first part of the date, unless the user is just returning from another window or a menu.
void CFdtDatePickerControl::Field::focusInEvent(QFocusEvent* event)
{
    EntryField::focusInEvent(event);
    if (event->reason() != Qt::ActiveWindowFocusReason && event->reason() != Qt::PopupFocusReason) SelectPart(0);
}

void CFdtDatePickerControl::Field::OpenCalendar()
{
    if (!m_calendar) {
        m_calendar = new QCalendarWidget(this);
        m_calendar->setWindowFlags(Qt::Popup);
        m_calendar->setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
        connect(m_calendar, &QCalendarWidget::clicked, this, [this](QDate date) { PickDate(date); });
        // QCalendarWidget emits activated() when the user presses Enter.
        connect(m_calendar, &QCalendarWidget::activated, this, [this](QDate date) { PickDate(date); });
    }
    if (GetDate().isValid()) m_calendar->setSelectedDate(GetDate());
    // Place the calendar below the field, or above it if there is not enough space below.
    const QRect desktop = screen()->availableGeometry();
    QRect place(mapToGlobal(rect().bottomLeft()), m_calendar->sizeHint());
    if (place.bottom() > desktop.bottom()) place.moveBottom(mapToGlobal(rect().topLeft()).y());
    place.moveRight(std::min(place.right(), desktop.right()));
    m_calendar->setGeometry(place);
    m_calendar->show();
    m_calendar->setFocus();
}

void CFdtDatePickerControl::Field::PickDate(QDate date)
{
    m_calendar->close();
    if (isReadOnly()) return; // The field may have been locked while the calendar was open.
    m_entry.SetDate(date);
    ShowEntry(true);
    Q_EMIT editingFinished();
}

CFdtDatePickerControl::CFdtDatePickerControl(int controlId, IApplicationView& view, CUIController* controller,
                                             bool hasStateToolTips)
    : CFdtControlBase(controlId, view, controller, hasStateToolTips)
{
    m_controlWidth = 150;
    m_controlHeight = 28;
    m_unitWidth = 0;
}

void CFdtDatePickerControl::CreateControl()
{
    m_field = new Field(*this);
    m_lastDeviceDate = m_field->GetDate();
    m_field->ShowDate(m_lastDeviceDate);
    CreateRow(m_field);
    connect(m_field, &QLineEdit::editingFinished, this, [this] { SendEntry(); });
}

// Locking the field discards an unfinished entry and shows the device's date.
void CFdtDatePickerControl::SetInputEnabled(bool enabled)
{
    m_field->SetLocked(!enabled);
    if (!enabled && m_field->isModified()) m_field->ShowDate(m_lastDeviceDate);
}

void CFdtDatePickerControl::UpdateFromXml(const XmlNode& element)
{
    const CAutoFlag blocked(m_areEventsBlocked);
    if (CUIController* controller = GetUIController())
        m_validator = controller->GetValidatorFactory().CreateValidator(element);
    UpdateAvailableFromXml(element);
    if (const auto value = element.AttributeValue(u"value")) ShowValue(ToQt(*value));
    UpdateSemanticErrorFromXml(element);
    try {
        UpdateEnabledFromXml(element);
    } catch (const std::exception&) { // Ignore the attribute if it is not a boolean.
    }
    UpdateTooltipFromXml(element, GetLabelWidget());
    UpdateLabelFromXml(element);
    UpdateModifiedFromXml(element);
    UpdateState();
}

// Shows today's date if `value` is not a date.
void CFdtDatePickerControl::ShowValue(const QString& value)
{
    static const QRegularExpression s_date("^(\\d{1,4})-(\\d{1,2})-(\\d{1,2})");
    const QRegularExpressionMatch match = s_date.match(value);
    const auto part = [&](int index) { return match.captured(index).toInt(); };
    const QDate date =
        match.hasMatch() ? QDate(part(1), part(2), part(3)) : QDate(1970, 1, 1).addDays(Clock::UtcSeconds() / 86400);
    // If the day does not exist, such as 30 February, keep the previous date.
    if (date.isValid()) m_lastDeviceDate = date;
    m_isDeviceDateMissing = !match.hasMatch() || !date.isValid();
    m_isDateRejectedByModel = false;
    if (!m_field->IsBeingEdited() && m_field->GetDate() != m_lastDeviceDate) m_field->ShowDate(m_lastDeviceDate);
}

// Returns the device's date if the user has not entered a complete date.
Text CFdtDatePickerControl::GetValue() const
{
    const QDate date = m_field->GetDate();
    return FromQt((date.isValid() ? date : m_lastDeviceDate).toString(Qt::ISODate));
}

bool CFdtDatePickerControl::Validate()
{
    const bool isValid = !m_validator || m_validator->Validate(Variant(GetValue()));
    m_validationError = isValid ? Text() : m_validator->GetErrorMessage();
    return isValid;
}

void CFdtDatePickerControl::SendEntry()
{
    if (m_areEventsBlocked || !GetUIController() || m_field->isReadOnly()) return;
    const QDate entered = m_field->isModified() ? m_field->GetDate() : QDate();
    const QDate date = entered.isValid() ? entered : m_lastDeviceDate;
    m_field->ShowDate(date);
    UpdateState();
    const bool isNew = date != m_lastDeviceDate || (m_isDeviceDateMissing && entered.isValid());
    if (!isNew && !m_isDateRejectedByModel) return;
    if (!Validate()) return m_field->setModified(true); // Leave the invalid date, so that the user can correct it.
    m_lastDeviceDate = date;
    m_isDeviceDateMissing = false;
    CGenericSetEvent event(GetViewId(), GetControlId(), GetTag(), GetValue(), true);
    SendValueEvent(event);
    m_isDateRejectedByModel = event.HasError();
}
