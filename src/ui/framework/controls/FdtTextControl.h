// One value that the user types. It is sent when Enter goes down or the field loses the focus, also if a validator
// refuses it. The blanks with which a device fills up its texts are not shown, and are sent again.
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

    void SetValidator(std::unique_ptr<IValidator> validator); // Null: everything is good.
    void SetMaxLength(int length);                            // Below 0 it changes nothing.

protected:
    // What becomes of a character that the user types: 0 if it is refused.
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
    void LimitText(qsizetype shown);

    std::unique_ptr<IValidator> m_validator;
    Text m_validationError;
    int m_maxLength = -1;
    QString m_value; // Of the device, or entered since.
    QString m_shown; // The one that the user has found here.
    EntryField* m_edit = nullptr;
};
