#include "ui/online/FdtDatePickerControl.h"

#include "platform/Clock.h"
#include "ui/framework/QtText.h"
#include "ui/framework/UIController.h"
#include "ui/framework/controls/LockedLook.h"
#include "ui/framework/controls/ValidatorFactory.h"
#include "ui/framework/views/AutoFlag.h"

#include <QCalendarWidget>
#include <QCoreApplication>
#include <QDateEdit>
#include <QLineEdit>
#include <QRegularExpression>
#include <QSignalBlocker>
#include <QWheelEvent>

#include <algorithm>

static QStringList SplitDate(const QString& text)
{
    static const QRegularExpression s_between("\\W+", QRegularExpression::UseUnicodePropertiesOption);
    return text.split(s_between, Qt::SkipEmptyParts);
}

// Qt reads each part of a date on its own while it is typed, together with what is left of the old one, and some dates
// cannot be typed at all. Here the text stands as it was typed until the user has finished, and is read as a whole.
class CFdtDatePickerControl::Picker final : public QDateEdit
{
public:
    explicit Picker(CFdtDatePickerControl& row) : m_row(row)
    {
        QString format = locale().dateFormat(QLocale::ShortFormat);
        if (!format.contains("yyyy")) format.replace("yy", "yyyy"); // "1/2/03" could be any day.
        for (const QChar letter : format)
            if (QString("dMy").contains(letter) && !m_order.contains(letter)) m_order += letter;
        setDisplayFormat(format.left(format.lastIndexOf(m_order.back()) + 1)); // Some end with a word.
        if (isRightToLeft()) std::ranges::reverse(m_order);                    // As Qt does with the parts.
        setCalendarPopup(true);
        calendarWidget()->installEventFilter(this);
        connect(lineEdit(), &QLineEdit::cursorPositionChanged, this, [this] { m_typed.clear(); }); // By the mouse.
    }

private:
    QValidator::State validate(QString& text, int&) const override
    {
        return Read(text).isValid() ? QValidator::Acceptable : QValidator::Intermediate;
    }
    // What is no date changes nothing.
    void fixup(QString& text) const override { text = textFromDateTime(dateTime()); }
    QDateTime dateTimeFromText(const QString& text) const override { return Read(text).startOfDay(); }

    QDate Read(const QString& text) const;
    int ReadMonth(const QString& text) const;
    void Type(QKeyEvent& event);
    void Edit(QKeyEvent& event)
    {
        const QSignalBlocker quiet(lineEdit()); // Qt would read what is there so far.
        QCoreApplication::sendEvent(lineEdit(), &event);
    }
    void TakeText()
    {
        m_typed.clear();
        interpretText();
    }
    bool IsPartFull() const;
    bool SelectNextPart();

    void keyPressEvent(QKeyEvent* event) override
    {
        if (IsCharacter(*event)) return Type(*event);
        if (event->key() == Qt::Key_Backspace || event->key() == Qt::Key_Delete) {
            m_typed.clear();
            return Edit(*event);
        }
        if (event->key() >= Qt::Key_Home && event->key() <= Qt::Key_PageDown) TakeText(); // They work on a date.
        if (event->matches(QKeySequence::Paste)) lineEdit()->selectAll();
        QDateEdit::keyPressEvent(event);
    }
    void contextMenuEvent(QContextMenuEvent* event) override
    {
        lineEdit()->selectAll(); // Whole dates are copied and pasted.
        QDateEdit::contextMenuEvent(event);
    }
    void focusOutEvent(QFocusEvent* event) override
    {
        if (m_row.HoldsFocus()) { // Another window or a menu has it for a while.
            QCoreApplication::sendEvent(lineEdit(), event);
            return QWidget::focusOutEvent(event);
        }
        TakeText();
        QDateEdit::focusOutEvent(event);
    }
    bool eventFilter(QObject* calendar, QEvent* event) override
    {
        if (event->type() == QEvent::Show) {
            m_dateBefore = date();
            calendarWidget()->setFocus(); // Else it takes no keys.
        }
        // It hands on each day that the arrow keys reach, and Qt does not take them back.
        if (event->type() == QEvent::KeyPress && static_cast<QKeyEvent*>(event)->matches(QKeySequence::Cancel))
            setDate(m_dateBefore);
        if (event->type() == QEvent::Hide) Q_EMIT editingFinished();
        return QDateEdit::eventFilter(calendar, event);
    }
    // The arrow keys go to day, month and year. Tab leaves the field.
    bool focusNextPrevChild(bool next) override { return QWidget::focusNextPrevChild(next); }
    // One that is locked looks like a field that is.
    void paintEvent(QPaintEvent* event) override
    {
        if (isEnabled()) return QDateEdit::paintEvent(event);
        QStylePainter painter(this);
        DrawLockedField(painter, *this);
    }
    void wheelEvent(QWheelEvent* event) override { event->ignore(); } // The page scrolls, and the date stays.

    CFdtDatePickerControl& m_row;
    QString m_order;    // Of day, month and year: "dMy".
    QString m_typed;    // Without a break.
    QDate m_dateBefore; // Before the calendar opened.
};

// Three parts with anything between them. Years of two digits are those from 1970 to 2069.
QDate CFdtDatePickerControl::Picker::Read(const QString& text) const
{
    const QStringList parts = SplitDate(text);
    if (parts.size() != 3) return {};
    const QString& year = parts[m_order.indexOf('y')];
    if (year.size() != 2 && year.size() != 4) return {};
    const int century = year.size() == 4 ? 0 : year.toInt() < 70 ? 2000 : 1900;
    return {century + year.toInt(), ReadMonth(parts[m_order.indexOf('M')]), parts[m_order.indexOf('d')].toInt()};
}

// A number, or a name of which three letters are enough.
int CFdtDatePickerControl::Picker::ReadMonth(const QString& text) const
{
    for (int month = 1; month <= 12; ++month)
        if (text.size() >= 3 && locale().monthName(month).startsWith(text, Qt::CaseInsensitive)) return month;
    return text.toInt();
}

// A separator leads to the next part, and so does the last digit of a part. A whole date takes the place of the old
// one, wherever the user has begun.
void CFdtDatePickerControl::Picker::Type(QKeyEvent& event)
{
    m_typed += event.text();
    if (Read(m_typed).isValid()) {
        const QSignalBlocker quiet(lineEdit());
        return lineEdit()->setText(m_typed);
    }
    const bool isSeparator = !event.text()[0].isLetterOrNumber();
    const bool isThere = m_typed.size() > 1 && lineEdit()->hasSelectedText();
    if (isSeparator && (isThere || SelectNextPart())) return;
    Edit(event);
    if (IsPartFull()) SelectNextPart();
}

bool CFdtDatePickerControl::Picker::IsPartFull() const
{
    const QStringList parts = SplitDate(lineEdit()->text().left(lineEdit()->cursorPosition()));
    const qsizetype index = parts.size() - 1; // There is none before the first letter or digit.
    return index >= 0 && index < m_order.size() && parts[index].size() == (m_order[index] == 'y' ? 4 : 2) &&
           parts[index][0].isDigit();
}

// So that it can be typed over. False if there is none.
bool CFdtDatePickerControl::Picker::SelectNextPart()
{
    static const QRegularExpression s_next("\\W(\\w+)", QRegularExpression::UseUnicodePropertiesOption);
    const QRegularExpressionMatch next = s_next.match(lineEdit()->text(), lineEdit()->cursorPosition());
    if (!next.hasMatch()) return false;
    const QSignalBlocker quiet(lineEdit());
    lineEdit()->setSelection(static_cast<int>(next.capturedStart(1)), static_cast<int>(next.capturedLength(1)));
    return true;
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
    m_picker = new Picker(*this);
    KeepKeysFor(*m_picker);
    m_storedDate = m_picker->date();
    CreateRow(m_picker);
    // Enter, the calendar closes, or the focus goes elsewhere.
    connect(m_picker, &QDateEdit::editingFinished, this, [this] { Commit(); });
}

// A widget that is disabled loses the focus. That is not the user's doing.
void CFdtDatePickerControl::SetInputEnabled(bool enabled)
{
    const bool wereBlocked = std::exchange(m_areEventsBlocked, true);
    if (!enabled) m_picker->setDate(m_picker->date()); // Half a date is forgotten.
    m_picker->setEnabled(enabled);
    m_areEventsBlocked = wereBlocked;
    QPalette colours;
    colours.setBrush(QPalette::Disabled, QPalette::Base, palette().window());
    colours.setBrush(QPalette::Disabled, QPalette::Text, palette().brush(QPalette::Active, QPalette::Text));
    m_picker->setPalette(colours);
}

void CFdtDatePickerControl::UpdateFromXml(const XmlNode& element)
{
    const CAutoFlag blocked(m_areEventsBlocked);
    if (CUIController* controller = GetUIController())
        m_validator = controller->GetValidatorFactory().CreateValidator(element);
    UpdateAvailableFromXml(element);
    if (const auto value = element.AttributeValue(u"value")) ShowDate(ToQt(*value));
    UpdateSemanticErrorFromXml(element);
    try {
        UpdateEnabledFromXml(element);
    } catch (const std::exception&) { // No truth value: it stays locked or unlocked, as it was.
    }
    UpdateTooltipFromXml(element, GetLabelPart());
    UpdateLabelFromXml(element);
    UpdateModifiedFromXml(element);
    UpdateState();
    m_storedDate = m_picker->date();
}

// What is no date at all shows today's; a day that does not exist leaves the old one.
void CFdtDatePickerControl::ShowDate(const QString& value)
{
    static const QRegularExpression s_date("^(\\d{1,4})-(\\d{1,2})-(\\d{1,2})");
    const QRegularExpressionMatch match = s_date.match(value);
    const auto part = [&](int index) { return match.captured(index).toInt(); };
    const QDate date = match.hasMatch() ? QDate(part(1), part(2), part(3))
                                        : QDateTime::fromSecsSinceEpoch(Clock::UtcSeconds(), Qt::UTC).date();
    if (date >= m_picker->minimumDate() && date != m_picker->date()) m_picker->setDate(date); // Else he types on.
}

Text CFdtDatePickerControl::GetValue() const { return FromQt(m_picker->date().toString(Qt::ISODate)); }

bool CFdtDatePickerControl::Validate()
{
    const bool isValid = !m_validator || m_validator->Validate(Variant(GetValue()));
    m_validationError = isValid ? Text() : m_validator->GetErrorMessage();
    return isValid;
}

void CFdtDatePickerControl::Commit()
{
    if (m_areEventsBlocked || !GetUIController() || m_picker->date() == m_storedDate) return;
    UpdateState();
    if (!Validate()) return;
    CGenericSetEvent event(GetViewId(), GetControlId(), GetTag(), GetValue(), true);
    FireSetEvent(event);
}
