/*
 * Makes UTF-16 text fit for XML by dropping forbidden characters, converting to UTF-8 and
 * escaping, and checks names. EscapeXml() has to clean the text before it calls AppendEscaped(),
 * which passes forbidden characters through unchanged. The search for them works on UTF-16 units,
 * so it must recognize surrogate pairs.
 */
#include "platform/XmlText.h"

#include "platform/Xml.h"

#include <libxml/tree.h>

std::size_t FindForbiddenCharacter(std::u16string_view text)
{
    const auto isLow = [&](std::size_t i) { return i < text.size() && text[i] >= 0xDC00 && text[i] < 0xE000; };
    for (std::size_t i = 0; i < text.size(); ++i) {
        const char16_t unit = text[i];
        if (unit >= 0x20 && unit < 0xD800) continue;
        if (unit == '\t' || unit == '\n' || unit == '\r') continue;
        if (unit >= 0xE000 && unit < 0xFFFE) continue;
        // What gets here is a control character, a surrogate, 0xFFFE or 0xFFFF. Only a high
        // surrogate followed by a low one passes, and `++i` then skips the second half.
        if (unit < 0xD800 || unit >= 0xDC00 || !isLow(i + 1)) return i;
        ++i;
    }
    return std::u16string_view::npos;
}

bool IsXmlName(const std::string& name)
{
    // xmlValidateQName() returns 0 for a valid name. The argument 0 rejects surrounding spaces.
    return xmlValidateQName(reinterpret_cast<const xmlChar*>(name.c_str()), 0) == 0;
}

std::string ToXmlUtf8(std::u16string_view text)
{
    text = TruncateAtNul(text);
    std::size_t forbidden = FindForbiddenCharacter(text);
    if (forbidden == std::u16string_view::npos) return ToUtf8(text);

    Text clean;
    // Each round drops one unit, so "a\x01b\x02c" adds "a" and "b" here and "c" after the loop.
    for (; forbidden != std::u16string_view::npos; forbidden = FindForbiddenCharacter(text)) {
        clean += text.substr(0, forbidden);
        text.remove_prefix(forbidden + 1);
    }
    return ToUtf8(clean += text);
}

void AppendEscaped(std::string& xml, std::string_view text, std::string_view attributeQuotes)
{
    // Parsers turn tabs and line breaks in attribute values into spaces, unless they are escaped.
    const std::string special = "&<>\r" + std::string(attributeQuotes) + (attributeQuotes.empty() ? "" : "\n\t");
    while (true) {
        const std::size_t plain = text.find_first_of(special);
        xml += text.substr(0, plain);
        if (plain == std::string_view::npos) return;
        switch (text[plain]) {
        case '&':
            xml += "&amp;";
            break;
        case '<':
            xml += "&lt;";
            break;
        case '>':
            xml += "&gt;";
            break;
        case '"':
            xml += "&quot;";
            break;
        case '\'':
            xml += "&apos;";
            break;
        case '\t':
            xml += "&#9;";
            break;
        case '\n':
            xml += "&#10;";
            break;
        // Only '\r' is left. Parsers would turn a bare one into a line feed.
        default:
            xml += "&#13;";
            break;
        }
        text.remove_prefix(plain + 1);
    }
}

Text EscapeXml(std::u16string_view value)
{
    std::string xml;
    AppendEscaped(xml, ToXmlUtf8(value), "\"'");
    return FromUtf8(xml);
}
