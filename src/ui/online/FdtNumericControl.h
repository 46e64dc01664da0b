// A text field for numbers. Rejects characters that are invalid for the parameter's type.
#pragma once

#include "ui/framework/controls/FdtTextControl.h"

class CFdtNumericControl final : public CFdtTextControl
{
public:
    using CFdtTextControl::CFdtTextControl;

    Text GetTypeName() const override { return u"FdtNumericControl"; }
    void UpdateFromXml(const XmlNode& element) override;

    // Limits the number of digits. Unlike in printf(), "%5.1f" allows five digits before the decimal point and one
    // after it. Removes the limits if `format` is not supported.
    void SetEditFormat(std::u16string_view format);

private:
    struct NumberType;
    static const NumberType c_numberTypes[];

    char16_t OnChar(char16_t character) override { return CheckCharacter(character) ? character : u'\0'; }
    bool CheckCharacter(char16_t character) const;
    bool IsNumber(const QString& text) const; // Checks the format, the range and the number of digits.
    void SetValueType(std::u16string_view typeName);

    // Null until the parameter's type is known. Until then, the user cannot type anything.
    const NumberType* m_numberType = nullptr;
    int m_maxIntegerDigits = 0;  // 0 for no limit.
    int m_maxFractionDigits = 0; // 0 for no limit.
};
