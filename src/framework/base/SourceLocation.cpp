/*
 * Formats a location for messages, and returns a location made from a plain string unchanged.
 */
#include "framework/base/SourceLocation.h"

#include "platform/Numbers.h"

Text SourceLocation::ToText() const
{
    if (!m_hasFileAndLine) return Text(m_text);
    return Text(m_text) + u" (" + FromUtf8(m_fileAndLine.file_name()) + u":" + NumberToText(m_fileAndLine.line()) +
           u")";
}
