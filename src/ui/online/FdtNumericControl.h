// A text field for numbers. The user can only type characters that make sense for the type of the parameter, so an
// unsigned number cannot have a minus sign.
#pragma once

#include "ui/framework/controls/FdtTextControl.h"

class CFdtNumericControl final : public CFdtTextControl
{
public:
    using CFdtTextControl::CFdtTextControl;

    Text GetTypeName() const override { return u"FdtNumericControl"; }
    void UpdateFromXml(const XmlNode& element) override;

    // Limits the number of digits that the user can type. The format is like "%5.1f", "%.2f" or "%3d"; any other format
    // removes the limits.
    void SetEditFormat(std::u16string_view format);

private:
    struct NumberType;
    static const NumberType c_numberTypes[];

    char16_t OnChar(char16_t character) override { return CheckCharacter(character) ? character : u'\0'; }
    bool CheckCharacter(char16_t character) const;
    bool IsNumber(const QString& text) const; // Checks the format, the range and the number of digits.
    void SetValueType(std::u16string_view typeName);

    // Null until we know the parameter's type. The user cannot type anything before that.
    const NumberType* m_numberType = nullptr;
    int m_maxIntegerDigits = 0;  // 0 for no limit.
    int m_maxFractionDigits = 0; // 0 for no limit.
};
