// A text of the 64 characters that HART can pack into six bits. Small letters are typed as capitals, and all other
// characters are refused.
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
