// A text control for packed ASCII, the HART text format with six bits per character.
#pragma once

#include "ui/framework/controls/FdtTextControl.h"

class CFdtPackedAsciiControl final : public CFdtTextControl
{
public:
    using CFdtTextControl::CFdtTextControl;

    Text GetTypeName() const override { return u"FdtPackedAsciiControl"; }

private:
    // Converts lowercase letters to uppercase, and ignores characters that packed ASCII does not contain.
    char16_t OnChar(char16_t character) override
    {
        if (character >= u'a' && character <= u'z') return static_cast<char16_t>(character - u'a' + u'A');
        return character >= u' ' && character <= u'_' ? character : u'\0';
    }
};
