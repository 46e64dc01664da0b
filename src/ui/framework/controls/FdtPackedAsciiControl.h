// A text control for packed ASCII, the HART text format with six bits per character. While the user is typing, the
// control converts lowercase letters to uppercase and ignores characters that do not exist in this format.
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
