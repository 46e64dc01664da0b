#include "ui/framework/controls/FdtTextControl.h"

#include "common/Conversions.h"
#include "ui/framework/QtText.h"
#include "ui/framework/UIController.h"
#include "ui/framework/controls/ValidatorFactory.h"
#include "ui/framework/views/AutoFlag.h"

#include <QInputMethodEvent>
#include <QKeyEvent>

#include <algorithm>

class CFdtTextControl::FilteredEntryField final : public EntryField
{
public:
    explicit FilteredEntryField(CFdtTextControl& owner) : EntryField(owner), m_owner(owner) {}

private:
    void keyPressEvent(QKeyEvent* event) override
    {
        const QString typed = event->text();
        if (isReadOnly() || typed.size() != 1 || !IsPrintableKey(*event)) return EntryField::keyPressEvent(event);
        const char16_t character = m_owner.OnChar(typed[0].unicode());
        if (character == 0) return;
        QKeyEvent filteredEvent(event->type(), event->key(), event->modifiers(), QString(QChar(character)));
        EntryField::keyPressEvent(&filteredEvent);
    }
    // Called for characters that the user composes with several keys, such as accented letters.
    void inputMethodEvent(QInputMethodEvent* event) override
    {
        QString accepted;
        for (const QChar typed : event->commitString())
            if (const char16_t character = m_owner.OnChar(typed.unicode())) accepted += QChar(character);
        event->setCommitString(accepted, event->replacementStart(), event->replacementLength());
        EntryField::inputMethodEvent(event);
    }

    CFdtTextControl& m_owner;
};

CFdtTextControl::CFdtTextControl(int controlId, IApplicationView& view, CUIController* controller,
                                 bool hasStateToolTips)
    : CFdtControlBase(controlId, view, controller, hasStateToolTips)
{
    if (!controller) return;
    m_controlWidth = controller->GetLayoutOptions().fieldWidth;
    m_unitWidth = controller->GetLayoutOptions().unitLabelWidth;
}

static QString TrimTrailingSpaces(QString text)
{
    while (text.endsWith(' '))
        text.chop(1);
    return text;
}

void CFdtTextControl::CreateControl()
{
    m_entryField = new FilteredEntryField(*this);
    CreateRow(m_entryField);
    connect(m_entryField, &QLineEdit::textChanged, this, [this] {
        if (!m_areEventsBlocked) UpdateState();
    });
    connect(m_entryField, &QLineEdit::textEdited, this, [this] {
        UpdateMaxLength(m_entryField->text().size());
        // After an undo, Qt may report the text as unmodified, even though it still differs from the old value. Set the
        // flag, otherwise the new text would not be sent.
        if (m_entryField->text() != TrimTrailingSpaces(m_valueBeforeEdit) && !m_entryField->isModified())
            m_entryField->setModified(true);
    });
    connect(m_entryField, &QLineEdit::editingFinished, this, [this] { CommitValue(); });
}

// Locking the field discards what the user has typed and shows the value from the device again.
void CFdtTextControl::SetInputEnabled(bool enabled)
{
    m_entryField->SetLocked(!enabled);
    if (!enabled && m_entryField->isModified()) ShowDeviceValue(m_deviceValue);
}

void CFdtTextControl::SetValidator(std::unique_ptr<IValidator> validator) { m_validator = std::move(validator); }

void CFdtTextControl::SetMaxLength(int length)
{
    if (length < 0) return;
    m_maxLength = length;
    UpdateMaxLength(0);
}

// Stores a value from the device, and shows it unless the user is editing the field.
void CFdtTextControl::ShowDeviceValue(const QString& value)
{
    m_deviceValue = value;
    if (m_entryField->IsBeingEdited()) return;
    m_valueBeforeEdit = value;
    const QString text = TrimTrailingSpaces(value);
    UpdateMaxLength(text.size());
    if (TrimTrailingSpaces(m_entryField->text()) != text) ReplaceTextKeepingCursor(text);
    m_entryField->setModified(false);
}

void CFdtTextControl::ReplaceTextKeepingCursor(const QString& text)
{
    // If all the old text was selected or the field was empty, select the new text, so that the user can type over it.
    const bool isSelected = m_entryField->selectedText() == m_entryField->text();
    const bool isAtEnd = m_entryField->cursorPosition() == m_entryField->text().size();
    const int cursor = m_entryField->cursorPosition();
    m_entryField->setText(text);
    if (!m_entryField->HasOrAwaitsFocus())
        m_entryField->setCursorPosition(0); // Show the start of the text if it is too long to fit.
    else if (isSelected)
        m_entryField->selectAll();
    else if (!isAtEnd)
        m_entryField->setCursorPosition(cursor);
}

// Limits the field to m_maxLength characters, but never to fewer than `lengthToKeep`. When showing text from the
// device, pass the length of the text, because the text may be longer than m_maxLength and must not be cut off.
void CFdtTextControl::UpdateMaxLength(qsizetype lengthToKeep)
{
    const int length = std::max(m_maxLength, static_cast<int>(lengthToKeep));
    if (m_maxLength < 0 || m_entryField->maxLength() == length) return;
    const int cursor = m_entryField->cursorPosition();
    const bool isModified = m_entryField->isModified();
    m_entryField->setMaxLength(length); // This resets the cursor and the modified flag, so restore them.
    m_entryField->setCursorPosition(cursor);
    m_entryField->setModified(isModified);
}

void CFdtTextControl::UpdateFromXml(const XmlNode& element)
try {
    const CAutoFlag blocked(m_areEventsBlocked);
    SetRefreshing(false);
    if (CUIController* controller = GetUIController())
        SetValidator(controller->GetValidatorFactory().CreateValidator(element));
    UpdateAvailableFromXml(element);
    if (const auto value = element.AttributeValue(u"value")) ShowDeviceValue(ToQt(*value));
    UpdateSemanticErrorFromXml(element);
    UpdateUnitFromXml(element);
    UpdateLabelFromXml(element);
    UpdateTooltipFromXml(element, GetLabelWidget());
    UpdateRefreshingFromXml(element);
    UpdateEnabledFromXml(element);
    UpdateModifiedFromXml(element);
    if (const auto length = element.AttributeValue(u"stringLength")) SetMaxLength(CConversions::to_long(*length));
    UpdateVisibleFromXml(element);
    UpdateState();
} catch (...) { // An attribute is invalid. Keep what has been read so far and skip the remaining attributes.
}

bool CFdtTextControl::Validate()
{
    if (!m_validator) return true;
    const bool isValid = m_validator->Validate(Variant(FromQt(m_entryField->text())));
    m_validationError = isValid ? Text() : m_validator->GetErrorMessage();
    return isValid;
}

void CFdtTextControl::CommitValue()
{
    if (m_areEventsBlocked || !GetUIController() || m_entryField->isReadOnly()) return;
    const bool isModified = m_entryField->isModified();
    m_entryField->setModified(false);
    QString text = m_entryField->text();
    // If the user has undone the edit, show the latest value from the device.
    if (m_deviceValue != m_valueBeforeEdit && text == TrimTrailingSpaces(m_valueBeforeEdit))
        return ShowDeviceValue(m_deviceValue);
    if (!isModified) return;
    // Some devices pad their text with spaces, which the field hides. Add them again before sending the text.
    if (m_deviceValue.endsWith(' ') && m_deviceValue.size() == m_maxLength) text = text.leftJustified(m_maxLength);
    // Assume that the device accepts the text.
    m_deviceValue = m_valueBeforeEdit = text;
    CTextDataSetEvent event(GetViewId(), GetControlId(), GetTag(), FromQt(text), Validate());
    SendValueEvent(event);
}
