#include "framework/base/SourceLocation.h"

#include "platform/Numbers.h"

Text SourceLocation::ToText() const
{
    if (!m_hasPlace) return Text(m_text);
    return Text(m_text) + u" (" + FromUtf8(m_place.file_name()) + u":" + NumberToText(m_place.line()) + u")";
}
