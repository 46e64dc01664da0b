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

// Splits an IPv4 address into its four numbers and removes leading zeros. Returns an empty list if `text` is invalid.
static QStringList ParseAddress(const QString& text)
try {
    QStringList numbers = text.split('.');
    for (QString& number : numbers)
        number = QString::number(CConversions::to_uchar(FromQt(number)));
    return numbers.size() == 4 ? numbers : QStringList();
} catch (...) {
    return {};
}

namespace {
// Accepts digits, or a whole IP address that the user pastes.
class NumberFieldValidator final : public QValidator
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
class CFdtIPAddressControl::AddressInput final : public QWidget
{
public:
    explicit AddressInput(CFdtIPAddressControl& owner);

    Text GetAddress() const;
    void ShowAddress(std::u16string_view text);
    void SetLocked(bool isLocked);

    bool IsLocked() const { return m_isLocked; }

    bool isModified = false; // True if the user has changed the address since it was last shown or sent.

private:
    class NumberField;

    void FocusField(int index);
    void OnFieldEdited(QLineEdit& field, const QString& text);
    void paintEvent(QPaintEvent* event) override;

    std::array<QLineEdit*, 4> m_numberFields;
    bool m_isLocked = false;
};

class CFdtIPAddressControl::AddressInput::NumberField final : public EntryField
{
public:
    NumberField(CFdtIPAddressControl& control, AddressInput& owner, int index)
        : EntryField(control),
          m_owner(owner),
          m_index(index)
    {
    }

private:
    // The arrow keys, Backspace and "." can move the cursor to the previous or next field.
    void keyPressEvent(QKeyEvent* event) override
    {
        const QString typed = event->text();
        const int key = event->key();
        const bool isAtStart = !hasSelectedText() && cursorPosition() == 0;
        const bool isAtEnd = !hasSelectedText() && cursorPosition() == text().size();
        if (isAtEnd && (key == Qt::Key_Right || (typed == "." && !isAtStart))) return m_owner.FocusField(m_index + 1);
        if (isAtStart && (key == Qt::Key_Left || key == Qt::Key_Backspace)) return m_owner.FocusField(m_index - 1);
        if (event->matches(QKeySequence::Paste)) selectAll(); // The pasted text replaces the old number.
        EntryField::keyPressEvent(event);
    }
    void contextMenuEvent(QContextMenuEvent* event) override
    {
        selectAll(); // Select the whole number first, so that "Paste" in the context menu replaces it.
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

    AddressInput& m_owner;
    const int m_index;
};

CFdtIPAddressControl::AddressInput::AddressInput(CFdtIPAddressControl& owner) : QWidget(&owner)
{
    auto* line = new QHBoxLayout(this);
    line->setContentsMargins(3, 1, 3, 1);
    line->setSpacing(0);
    QPalette clear;
    clear.setColor(QPalette::Base, Qt::transparent);
    for (int i = 0; auto& field : m_numberFields) {
        if (i > 0) line->addWidget(new QLabel("."));
        field = new NumberField(owner, *this, i++);
        field->setFrame(false);
        field->setPalette(clear);
        field->setAlignment(Qt::AlignCenter);
        field->setMinimumWidth(1);
        field->setValidator(new NumberFieldValidator(field));
        line->addWidget(field);
        connect(field, &QLineEdit::textEdited, this,
                [this, &field](const QString& text) { OnFieldEdited(*field, text); });
        connect(field, &QLineEdit::editingFinished, &owner, [&owner] { owner.CommitValue(); });
    }
    ShowAddress(c_noAddress);
}

Text CFdtIPAddressControl::AddressInput::GetAddress() const
{
    QStringList numbers;
    for (const QLineEdit* field : m_numberFields)
        numbers << QString::number(field->text().toInt());
    return FromQt(numbers.join('.'));
}

void CFdtIPAddressControl::AddressInput::ShowAddress(std::u16string_view text)
{
    QStringList numbers = ParseAddress(ToQt(text));
    if (numbers.isEmpty()) numbers = QStringList(4, "0");
    for (int i = 0; auto* field : m_numberFields) {
        // setText() moves the user's cursor, so call setText() only if the number has changed.
        if (field->text() != numbers[i]) field->setText(numbers[i]);
        ++i;
    }
    isModified = false;
}

void CFdtIPAddressControl::AddressInput::SetLocked(bool isLocked)
{
    m_isLocked = isLocked;
    for (QLineEdit* field : m_numberFields)
        field->setReadOnly(isLocked);
    update();
}

void CFdtIPAddressControl::AddressInput::FocusField(int index)
{
    // With TabFocusReason, Qt also selects the number in the field, so that typing replaces the number.
    if (index >= 0 && index < std::ssize(m_numberFields))
        m_numberFields[static_cast<std::size_t>(index)]->setFocus(Qt::TabFocusReason);
}

// If the user has pasted a complete IP address, splits it across the four fields. Otherwise, limits the number in
// `field` to three digits and a maximum of 255.
void CFdtIPAddressControl::AddressInput::OnFieldEdited(QLineEdit& field, const QString& text)
{
    if (text.contains('.'))
        ShowAddress(FromQt(text.trimmed()));
    else if (text.size() > 3 || text.toInt() > 255)
        field.setText(text.left(3).toInt() > 255 ? "255" : text.left(3));
    isModified = true;
}

void CFdtIPAddressControl::AddressInput::paintEvent(QPaintEvent*)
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
    if (controller) m_controlWidth = controller->GetLayoutOptions().fieldWidth;
    m_unitWidth = 0;
}

void CFdtIPAddressControl::CreateControl()
{
    m_addressInput = new AddressInput(*this);
    CreateRow(m_addressInput);
}

// Locking the control discards what the user has typed and shows the address from the device again.
void CFdtIPAddressControl::SetInputEnabled(bool enabled)
{
    m_addressInput->SetLocked(!enabled);
    if (!enabled && m_addressInput->isModified) SetAddressText(m_addressInDevice);
}
Text CFdtIPAddressControl::GetAddressText() const { return m_addressInput->GetAddress(); }
void CFdtIPAddressControl::SetAddressText(std::u16string_view address)
{
    m_addressBeforeEdit = address;
    m_addressInput->ShowAddress(address);
}

void CFdtIPAddressControl::UpdateFromXml(const XmlNode& element)
{
    const CAutoFlag blocked(m_areEventsBlocked);
    UpdateAvailableFromXml(element);
    UpdateSemanticErrorFromXml(element);
    UpdateLabelFromXml(element);
    UpdateTooltipFromXml(element, GetLabelWidget());
    UpdateRefreshingFromXml(element);
    UpdateModifiedFromXml(element);
    m_addressInDevice = element.AttributeValue(u"value").value_or(Text(c_noAddress));
    const bool isTyping =
        m_addressInput->isModified && (ContainsFocusWidget() || !isEnabled()) && !m_addressInput->IsLocked();
    if (!isTyping) SetAddressText(m_addressInDevice);
    UpdateEnabledFromXml(element);
    UpdateVisibleFromXml(element);
    UpdateState();
}

void CFdtIPAddressControl::CommitValue()
{
    if (m_areEventsBlocked || !std::exchange(m_addressInput->isModified, false)) return;
    const Text address = GetAddressText();
    // If the user has undone the edit, show the latest address from the device.
    if (m_addressInDevice != m_addressBeforeEdit && address == m_addressBeforeEdit)
        return SetAddressText(m_addressInDevice);
    m_addressBeforeEdit = address;
    if (std::exchange(m_addressInDevice, address) == address) return;
    CTextDataSetEvent event(GetViewId(), GetControlId(), GetTag(), address, true);
    SendValueEvent(event);
}
