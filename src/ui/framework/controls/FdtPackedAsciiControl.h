// A text of the 64 characters that HART can pack into six bits. Small letters are typed as capitals, and all other
// characters are refused. The device fills it up with blanks, which are not shown: there the user goes on typing.
#pragma once

#include "ui/framework/controls/FdtTextControl.h"

class CFdtPackedAsciiControl final : public CFdtTextControl
{
public:
    using CFdtTextControl::CFdtTextControl;

    Text GetTypeName() const override { return u"FdtPackedAsciiControl"; }
    void UpdateFromXml(const XmlNode& element) override
    {
        if (auto value = element.AttributeValue(u"value"))
            element.SetAttribute(u"value", value->substr(0, value->find_last_not_of(u' ') + 1));
        CFdtTextControl::UpdateFromXml(element);
    }

private:
    char16_t OnChar(char16_t character) override
    {
        if (character >= u'a' && character <= u'z') return static_cast<char16_t>(character - u'a' + u'A');
        return character >= u' ' && character <= u'_' ? character : u'\0';
    }
};
