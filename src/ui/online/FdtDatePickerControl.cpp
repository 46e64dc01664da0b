#include "ui/online/FdtDatePickerControl.h"

#include "platform/Clock.h"
#include "ui/framework/QtText.h"
#include "ui/framework/UIController.h"
#include "ui/framework/controls/LockedLook.h"
#include "ui/framework/controls/ValidatorFactory.h"
#include "ui/framework/views/AutoFlag.h"

#include <QApplication>
#include <QCalendarWidget>
#include <QDateEdit>
#include <QRegularExpression>
#include <QWheelEvent>

class CFdtDatePickerControl::Picker final : public QDateEdit
{
public:
    Picker()
    {
        QString format = locale().dateFormat(QLocale::ShortFormat);
        if (!format.contains("yyyy")) format.replace("yy", "yyyy"); // "1/2/03" could be any day.
        setDisplayFormat(format);
        setCalendarPopup(true);
        calendarWidget()->installEventFilter(this);
    }

private:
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

    QDate m_dateBefore; // Before the calendar opened.
};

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
    m_picker = new Picker;
    m_storedDate = m_picker->date();
    CreateRow(m_picker);
    // Enter, the calendar closes, or the focus goes elsewhere. While it is in the calendar, the user is not done yet.
    connect(m_picker, &QDateEdit::editingFinished, this, [this] {
        if (!QApplication::activePopupWidget()) Commit();
    });
}

// A widget that is disabled loses the focus. That is not the user's doing.
void CFdtDatePickerControl::SetInputEnabled(bool enabled)
{
    const bool wereBlocked = std::exchange(m_areEventsBlocked, true);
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
    if (date >= m_picker->minimumDate()) m_picker->setDate(date);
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
