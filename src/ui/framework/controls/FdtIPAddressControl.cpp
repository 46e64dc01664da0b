#include "ui/framework/controls/FdtIPAddressControl.h"

#include "common/Conversions.h"
#include "ui/framework/QtText.h"
#include "ui/framework/UIController.h"
#include "ui/framework/views/AutoFlag.h"

#include <QApplication>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLineEdit>
#include <QStyleOptionFrame>
#include <QStylePainter>

#include <array>

static constexpr std::u16string_view c_noAddress = u"0.0.0.0";

// Four numbers that look like one field.
class CFdtIPAddressControl::Address final : public QWidget
{
public:
    explicit Address(CFdtIPAddressControl& owner);

    Text GetText() const;
    void ShowText(std::u16string_view text);
    void SetLocked(bool isLocked);

    bool IsBeingTyped() const { return isTouched && !m_isLocked && isAncestorOf(QApplication::focusWidget()); }

    bool isTouched = false; // The user has changed it since it was shown or sent.

private:
    class Number;

    void Select(int number);
    void OnEdited(QLineEdit& number, const QString& text);
    void paintEvent(QPaintEvent* event) override;

    std::array<QLineEdit*, 4> m_numbers;
    bool m_isLocked = false;
};

class CFdtIPAddressControl::Address::Number final : public QLineEdit
{
public:
    Number(Address& owner, int index) : QLineEdit(&owner), m_owner(owner), m_index(index) {}

private:
    // Only digits are taken. A point behind a number leads to the next one, as the arrows and Backspace do at its ends.
    void keyPressEvent(QKeyEvent* event) override
    {
        const QString typed = event->text();
        const int key = event->key();
        const bool isAtStart = !hasSelectedText() && cursorPosition() == 0;
        const bool isAtEnd = !hasSelectedText() && cursorPosition() == text().size();
        if (isAtEnd && (key == Qt::Key_Right || (typed == "." && !isAtStart))) return m_owner.Select(m_index + 1);
        if (isAtStart && (key == Qt::Key_Left || key == Qt::Key_Backspace)) return m_owner.Select(m_index - 1);
        if (event->matches(QKeySequence::Paste)) selectAll(); // It takes the place of the old number.
        const bool isCharacter = typed.size() == 1 && typed[0].isPrint() && !(event->modifiers() & Qt::ControlModifier);
        if (!isCharacter || (typed[0] >= '0' && typed[0] <= '9')) QLineEdit::keyPressEvent(event);
    }
    void focusInEvent(QFocusEvent* event) override
    {
        QLineEdit::focusInEvent(event);
        m_owner.update();
    }

    Address& m_owner;
    const int m_index;
};

CFdtIPAddressControl::Address::Address(CFdtIPAddressControl& owner) : QWidget(&owner)
{
    auto* line = new QHBoxLayout(this);
    line->setContentsMargins(3, 1, 3, 1);
    line->setSpacing(0);
    QPalette clear;
    clear.setColor(QPalette::Base, Qt::transparent);
    for (int i = 0; auto& number : m_numbers) {
        if (i > 0) line->addWidget(new QLabel("."));
        number = new Number(*this, i++);
        number->setFrame(false);
        number->setPalette(clear);
        number->setAlignment(Qt::AlignCenter);
        number->setMinimumWidth(1);
        line->addWidget(number);
        connect(number, &QLineEdit::textEdited, this,
                [this, &number](const QString& text) { OnEdited(*number, text); });
        connect(number, &QLineEdit::editingFinished, this, [this, &number, &owner] {
            update();
            const QWidget* focus = QApplication::focusWidget();
            if (focus == number || !isAncestorOf(focus)) owner.CommitValue(); // Else it is in the next number.
        });
    }
    ShowText(c_noAddress);
}

Text CFdtIPAddressControl::Address::GetText() const
{
    QStringList numbers;
    for (const QLineEdit* number : m_numbers)
        numbers << QString::number(number->text().toInt());
    return FromQt(numbers.join('.'));
}

void CFdtIPAddressControl::Address::ShowText(std::u16string_view text)
{
    QStringList numbers = ToQt(text).split('.');
    try {
        for (QString& number : numbers)
            number = QString::number(CConversions::to_uchar(FromQt(number)));
    } catch (...) {
        numbers.clear();
    }
    if (numbers.size() != 4) numbers = QStringList(4, "0");
    for (int i = 0; auto* number : m_numbers) {
        if (number->text() != numbers[i]) number->setText(numbers[i]); // Else the cursor stays where it is.
        ++i;
    }
    isTouched = false;
}

void CFdtIPAddressControl::Address::SetLocked(bool isLocked)
{
    m_isLocked = isLocked;
    for (QLineEdit* number : m_numbers)
        number->setReadOnly(isLocked);
    update();
}

void CFdtIPAddressControl::Address::Select(int number)
{
    if (number >= 0 && number < std::ssize(m_numbers))
        m_numbers[static_cast<std::size_t>(number)]->setFocus(Qt::TabFocusReason); // Selects its text, too.
}

// Also what is pasted. A whole address fills all numbers.
void CFdtIPAddressControl::Address::OnEdited(QLineEdit& number, const QString& text)
{
    if (text.count('.') == 3) {
        ShowText(FromQt(text.trimmed()));
    } else {
        QString digits;
        for (const QChar character : text)
            if (character >= '0' && character <= '9' && digits.size() < 3) digits += character;
        if (digits.toInt() > 255) digits = "255";
        if (digits != text) number.setText(digits);
    }
    isTouched = true;
}

void CFdtIPAddressControl::Address::paintEvent(QPaintEvent*)
{
    QStylePainter painter(this);
    QStyleOptionFrame frame;
    frame.initFrom(this);
    frame.lineWidth = 1;
    if (m_isLocked) frame.palette.setBrush(QPalette::Base, frame.palette.window());
    if (isAncestorOf(QApplication::focusWidget())) frame.state |= QStyle::State_HasFocus;
    painter.drawPrimitive(QStyle::PE_PanelLineEdit, frame);
}

CFdtIPAddressControl::CFdtIPAddressControl(int controlId, IApplicationView& view, CUIController* controller,
                                           bool hasStateToolTips)
    : CFdtControlBase(controlId, view, controller, hasStateToolTips)
{
    if (controller) m_controlWidth = controller->GetRevision().fieldWidth;
    m_unitWidth = 0;
}

void CFdtIPAddressControl::CreateControl()
{
    m_address = new Address(*this);
    CreateRow(m_address);
}

void CFdtIPAddressControl::SetInputEnabled(bool enabled) { m_address->SetLocked(!enabled); }
Text CFdtIPAddressControl::GetAddressText() const { return m_address->GetText(); }
void CFdtIPAddressControl::SetAddressText(std::u16string_view address) { m_address->ShowText(address); }

void CFdtIPAddressControl::UpdateFromXml(const XmlNode& element)
{
    const CAutoFlag blocked(m_areEventsBlocked);
    UpdateAvailableFromXml(element);
    UpdateSemanticErrorFromXml(element);
    UpdateLabelFromXml(element);
    UpdateTooltipFromXml(element, GetLabelPart());
    UpdateRefreshingFromXml(element);
    UpdateModifiedFromXml(element);
    m_lastValue = element.AttributeValue(u"value").value_or(Text(c_noAddress));
    if (!m_address->IsBeingTyped()) SetAddressText(m_lastValue);
    UpdateEnabledFromXml(element);
    UpdateVisibleFromXml(element);
    UpdateState();
}

void CFdtIPAddressControl::CommitValue()
{
    if (m_areEventsBlocked || !std::exchange(m_address->isTouched, false)) return;
    const Text address = GetAddressText();
    if (std::exchange(m_lastValue, address) == address) return;
    CTextDataSetEvent event(GetViewId(), GetControlId(), GetTag(), address, true);
    FireSetEvent(event);
}
