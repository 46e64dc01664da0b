// A text field for numbers. Rejects typed characters that cannot be part of a number of the parameter's type.
#pragma once

#include "ui/framework/controls/FdtTextControl.h"

class CFdtNumericControl final : public CFdtTextControl
{
public:
    using CFdtTextControl::CFdtTextControl;

    Text GetTypeName() const override { return u"FdtNumericControl"; }
    void UpdateFromXml(const XmlNode& element) override;

    // Limits the number of digits. Supports formats such as "%5.1f", "%.2f" and "%3d", and ignores all others.
    void SetEditFormat(std::u16string_view format);

private:
    struct NumberType;
    static const NumberType c_numberTypes[];

    char16_t OnChar(char16_t character) override { return CheckCharacter(character) ? character : u'\0'; }
    bool CheckCharacter(char16_t character) const;
    bool IsNumber(const QString& text) const; // Checks the format, the range and the number of digits.
    void SetValueType(std::u16string_view typeName);

    // Null until the parameter's type is known. Until then, typed characters are rejected.
    const NumberType* m_numberType = nullptr;
    int m_maxIntegerDigits = 0;  // 0 for no limit.
    int m_maxFractionDigits = 0; // 0 for no limit.
};
