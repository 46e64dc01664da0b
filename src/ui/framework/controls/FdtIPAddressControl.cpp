#include "ui/framework/controls/FdtIPAddressControl.h"

#include "common/Conversions.h"
#include "ui/framework/QtText.h"
#include "ui/framework/UIController.h"
#include "ui/framework/controls/EntryField.h"
#include "ui/framework/views/AutoFlag.h"

#include <QApplication>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QStyleOptionFrame>
#include <QStylePainter>
#include <QValidator>

#include <algorithm>
#include <array>

static constexpr std::u16string_view c_noAddress = u"0.0.0.0";

// Returns the four numbers of the address without leading zeros, or an empty list if the text is not an IPv4 address.
static QStringList ParseAddress(const QString& text)
try {
    QStringList numbers = text.split('.');
    for (QString& number : numbers)
        number = QString::number(CConversions::to_uchar(FromQt(number)));
    return numbers.size() == 4 ? numbers : QStringList();
} catch (...) {
    return {};
}

// The validator for each of the four fields. Accepts digits, and also a complete address, because the user can paste
// one into any field. Qt rejects all other input.
namespace {
class AddressValidator final : public QValidator
{
public:
    using QValidator::QValidator;

private:
    State validate(QString& text, int&) const override
    {
        const bool isNumber = std::ranges::all_of(text, [](QChar c) { return c >= '0' && c <= '9'; });
        return isNumber || !ParseAddress(text.trimmed()).isEmpty() ? Acceptable : Invalid;
    }
};
} // namespace

// The input widget of the control. It consists of four fields, but looks like a single text field.
class CFdtIPAddressControl::Address final : public QWidget
{
public:
    explicit Address(CFdtIPAddressControl& owner);

    Text GetText() const;
    void ShowText(std::u16string_view text);
    void SetLocked(bool isLocked);

    bool IsLocked() const { return m_isLocked; }

    bool isModified = false; // True if the user has changed the address since it was last shown or sent.

private:
    class Number;

    void SelectField(int index);
    void OnEdited(QLineEdit& field, const QString& text);
    void paintEvent(QPaintEvent* event) override;

    std::array<QLineEdit*, 4> m_numbers;
    bool m_isLocked = false;
};

class CFdtIPAddressControl::Address::Number final : public EntryField
{
public:
    Number(CFdtIPAddressControl& row, Address& owner, int index) : EntryField(row), m_owner(owner), m_index(index) {}

private:
    // Moves the focus between the four fields. A dot or the right arrow key at the end of a field moves it to the next
    // field. Backspace or the left arrow key at the start of a field moves it to the previous field.
    void keyPressEvent(QKeyEvent* event) override
    {
        const QString typed = event->text();
        const int key = event->key();
        const bool isAtStart = !hasSelectedText() && cursorPosition() == 0;
        const bool isAtEnd = !hasSelectedText() && cursorPosition() == text().size();
        if (isAtEnd && (key == Qt::Key_Right || (typed == "." && !isAtStart))) return m_owner.SelectField(m_index + 1);
        if (isAtStart && (key == Qt::Key_Left || key == Qt::Key_Backspace)) return m_owner.SelectField(m_index - 1);
        if (event->matches(QKeySequence::Paste)) selectAll(); // The pasted text replaces the old number.
        EntryField::keyPressEvent(event);
    }
    void contextMenuEvent(QContextMenuEvent* event) override
    {
        selectAll(); // Text that is pasted with the context menu replaces the old number, too.
        EntryField::contextMenuEvent(event);
    }
    void focusInEvent(QFocusEvent* event) override
    {
        EntryField::focusInEvent(event);
        m_owner.update();
    }
    void focusOutEvent(QFocusEvent* event) override
    {
        m_owner.update();
        EntryField::focusOutEvent(event);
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
    for (int i = 0; auto& field : m_numbers) {
        if (i > 0) line->addWidget(new QLabel("."));
        field = new Number(owner, *this, i++);
        field->setFrame(false);
        field->setPalette(clear);
        field->setAlignment(Qt::AlignCenter);
        field->setMinimumWidth(1);
        field->setValidator(new AddressValidator(field));
        line->addWidget(field);
        connect(field, &QLineEdit::textEdited, this, [this, &field](const QString& text) { OnEdited(*field, text); });
        connect(field, &QLineEdit::editingFinished, &owner, [&owner] { owner.CommitValue(); });
    }
    ShowText(c_noAddress);
}

Text CFdtIPAddressControl::Address::GetText() const
{
    QStringList numbers;
    for (const QLineEdit* field : m_numbers)
        numbers << QString::number(field->text().toInt());
    return FromQt(numbers.join('.'));
}

void CFdtIPAddressControl::Address::ShowText(std::u16string_view text)
{
    QStringList numbers = ParseAddress(ToQt(text));
    if (numbers.isEmpty()) numbers = QStringList(4, "0");
    for (int i = 0; auto* field : m_numbers) {
        if (field->text() != numbers[i]) field->setText(numbers[i]); // setText also moves the cursor.
        ++i;
    }
    isModified = false;
}

void CFdtIPAddressControl::Address::SetLocked(bool isLocked)
{
    m_isLocked = isLocked;
    for (QLineEdit* field : m_numbers)
        field->setReadOnly(isLocked);
    update();
}

void CFdtIPAddressControl::Address::SelectField(int index)
{
    if (index >= 0 && index < std::ssize(m_numbers))
        m_numbers[static_cast<std::size_t>(index)]->setFocus(Qt::TabFocusReason); // Also selects the text.
}

// If the user has pasted a complete address, distributes it over the four fields. If not, limits the number to three
// digits and to a maximum of 255.
void CFdtIPAddressControl::Address::OnEdited(QLineEdit& field, const QString& text)
{
    if (text.contains('.'))
        ShowText(FromQt(text.trimmed()));
    else if (text.size() > 3 || text.toInt() > 255)
        field.setText(text.left(3).toInt() > 255 ? "255" : text.left(3));
    isModified = true;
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

// If the control is locked before the user has finished typing, the unfinished entry is discarded.
void CFdtIPAddressControl::SetInputEnabled(bool enabled)
{
    m_address->SetLocked(!enabled);
    if (!enabled && m_address->isModified) SetAddressText(m_lastValue);
}
Text CFdtIPAddressControl::GetAddressText() const { return m_address->GetText(); }
void CFdtIPAddressControl::SetAddressText(std::u16string_view address)
{
    m_addressBeforeEdit = address;
    m_address->ShowText(address);
}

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
    const bool isTyping = m_address->isModified && (ContainsFocusWidget() || !isEnabled()) && !m_address->IsLocked();
    if (!isTyping) SetAddressText(m_lastValue);
    UpdateEnabledFromXml(element);
    UpdateVisibleFromXml(element);
    UpdateState();
}

void CFdtIPAddressControl::CommitValue()
{
    if (m_areEventsBlocked || !std::exchange(m_address->isModified, false)) return;
    const Text address = GetAddressText();
    // While the user was editing, a new address arrived from the device, and the user then restored the old one. Show
    // the new address and send nothing.
    if (m_lastValue != m_addressBeforeEdit && address == m_addressBeforeEdit) return SetAddressText(m_lastValue);
    m_addressBeforeEdit = address;
    if (std::exchange(m_lastValue, address) == address) return;
    CTextDataSetEvent event(GetViewId(), GetControlId(), GetTag(), address, true);
    FireSetEvent(event);
}
