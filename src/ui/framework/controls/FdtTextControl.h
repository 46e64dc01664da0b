// A control with a text field for one value. It sends the value when the user presses Enter or the field loses the
// focus. A value that the validator rejects is also sent, but marked as invalid.
//
// Some devices pad their strings with spaces to a fixed length. The field does not show these spaces, but the control
// adds them again before it sends a string.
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

    void SetValidator(std::unique_ptr<IValidator> validator); // If null, every value is valid.
    void SetMaxLength(int length);                            // Truncates a longer text. Ignores negative values.

protected:
    // Called for each character that the user types. Returns the character to insert, or 0 to reject it.
    virtual char16_t OnChar(char16_t character) { return character; }

    void SetInputEnabled(bool enabled) override;
    bool Validate() override;
    Text GetValidationMessage() const override { return m_validationError; }
    void CommitValue();

    QLineEdit& GetEdit() const { return *m_edit; }

private:
    class Edit;

    void ShowValue(const QString& value);
    void ReplaceText(const QString& text);
    void UpdateMaxLength(qsizetype textLength);

    std::unique_ptr<IValidator> m_validator;
    Text m_validationError;
    int m_maxLength = -1;
    QString m_value;           // The last value that was received from the device or sent to it.
    QString m_valueBeforeEdit; // The value that the field showed before the user began to edit it.
    EntryField* m_edit = nullptr;
};
