// A text control that takes a character only if the text is still a number of the parameter's type, or on its way to
// one. What is pasted is left to the validators.
#pragma once

#include "ui/framework/controls/FdtTextControl.h"

class CFdtNumericControl final : public CFdtTextControl
{
public:
    using CFdtTextControl::CFdtTextControl;

    Text GetTypeName() const override { return u"FdtNumericControl"; }
    void UpdateFromXml(const XmlNode& element) override;

    // "%5.1f", "%.2f" or "%3d": so many digits can be typed, before and behind the point. Others set no limits.
    void SetEditFormat(std::u16string_view format);

private:
    struct Type;
    static const Type c_types[];

    char16_t OnChar(char16_t character) override { return CheckCharacter(character) ? character : u'\0'; }
    bool CheckCharacter(char16_t character) const;
    bool IsNumber(const QString& text) const; // Of this type, within all limits.
    void SetValueType(std::u16string_view name);

    const Type* m_type = nullptr; // Nothing can be typed before it is known.
    int m_maxIntegerDigits = 0;   // 0: any number of them.
    int m_maxFractionDigits = 0;
};
