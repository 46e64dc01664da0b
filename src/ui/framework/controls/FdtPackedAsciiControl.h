// A text control for packed ASCII, the HART text format with six bits per character. When the user types, the control
// converts lowercase letters to uppercase and rejects characters that the format does not support.
#pragma once

#include "ui/framework/controls/FdtTextControl.h"

class CFdtPackedAsciiControl final : public CFdtTextControl
{
public:
    using CFdtTextControl::CFdtTextControl;

    Text GetTypeName() const override { return u"FdtPackedAsciiControl"; }

private:
    char16_t OnChar(char16_t character) override
    {
        if (character >= u'a' && character <= u'z') return static_cast<char16_t>(character - u'a' + u'A');
        return character >= u' ' && character <= u'_' ? character : u'\0';
    }
};
