// A text field for one value. Hides trailing spaces, which some devices add to their strings.
#pragma once

#include "ui/framework/controls/EntryField.h"
#include "ui/framework/controls/IValidator.h"

#include <memory>

class CFdtTextControl : public CFdtControlBase
{
public:
    CFdtTextControl(int controlId, IApplicationView& view, CUIController* controller, bool hasStateToolTips);

    void CreateControl() override;
    Text GetTypeName() const override { return u"FdtTextControl"; }
    void UpdateFromXml(const XmlNode& element) override;

    void SetValidator(std::unique_ptr<IValidator> validator); // If null, the control accepts every value.

    // Shortens the current text if necessary. A negative `length` changes nothing.
    void SetMaxLength(int length);

protected:
    // Called for each typed character. Returns the character to insert, or 0 to ignore the key.
    virtual char16_t OnChar(char16_t character) { return character; }

    void SetInputEnabled(bool enabled) override;
    bool Validate() override;
    Text GetValidationMessage() const override { return m_validationError; }

    // Called when the user presses Enter or leaves the field. Sends changed text to the edit model, even if the text is
    // invalid.
    void CommitValue();

    QLineEdit& GetEntryField() const { return *m_entryField; }

private:
    class FilteredEntryField;

    void ShowDeviceValue(const QString& value);
    void ReplaceTextKeepingCursor(const QString& text);
    void UpdateMaxLength(qsizetype lengthToKeep);

    std::unique_ptr<IValidator> m_validator;
    Text m_validationError;
    int m_maxLength = -1;
    QString m_deviceValue;     // The value that was last read from the device or sent by this control.
    QString m_valueBeforeEdit; // The value shown before the user began to edit it.
    EntryField* m_entryField = nullptr;
};
