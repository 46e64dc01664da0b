/*
 * Decides for each typed character whether the field may take it. CheckCharacter() builds the text
 * that would result and accepts the character if that text is a number of the current type or an
 * unfinished one. UpdateFromXml() picks the type from c_numberTypes, SetEditFormat() can limit the
 * digits further, and IsNumber() applies both.
 */
#include "ui/online/FdtNumericControl.h"

#include "common/Conversions.h"
#include "common/StringUtilities.h"
#include "ui/framework/QtText.h"

#include <QLineEdit>
#include <QRegularExpression>

#include <algorithm>

// Regular expressions for numbers. The groups capture the digits before and after the decimal point.
static constexpr char c_unsigned[] = "^(\\d+)$";
static constexpr char c_signed[] = "^-?(\\d+)$";
static constexpr char c_real[] = "(\\d+)(?:\\.(\\d+))?";

struct CFdtNumericControl::NumberType
{
    std::u16string_view name;
    const char* pattern;
    // Counts every character, including the sign, so EInt8 needs 4 for "-128". Leading zeros count
    // too: "0001" is too long for EUInt8.
    int maxLength;
    double minimum, maximum;
};
constexpr CFdtNumericControl::NumberType CFdtNumericControl::c_numberTypes[] = {
    {u"EUInt8", c_unsigned, 3, 0, 255},          {u"EUInt16", c_unsigned, 5, 0, 65535},
    {u"EUInt24", c_unsigned, 8, 0, 16777215},    {u"EUInt32", c_unsigned, 10, 0, 4294967295},
    {u"EInt8", c_signed, 4, -128, 127},          {u"EInt16", c_signed, 6, -32768, 32767},
    {u"EInt24", c_signed, 9, -8388608, 8388607}, {u"EInt32", c_signed, 11, -2147483648.0, 2147483647},
    {u"EFloat", c_real, 40, -3.4e38, 3.4e38},    {u"EDouble", c_real, 310, -1.7e308, 1.7e308},
};

void CFdtNumericControl::SetValueType(std::u16string_view typeName)
{
    const auto* const found = std::ranges::find(c_numberTypes, typeName, &NumberType::name);
    // An unknown name keeps the type that was set before, or null if there was none.
    if (found != std::end(c_numberTypes)) m_numberType = found;
}

void CFdtNumericControl::SetEditFormat(std::u16string_view format)
{
    // "%5.1f" gives 5 and 1, and "%.2f" gives 0 and 2. A group that captures nothing is converted
    // to 0, which means no limit.
    static const QRegularExpression s_format("^%(\\d*)(?:d|(?:\\.(\\d+))?f)$");
    const QRegularExpressionMatch match = s_format.match(ToQt(format));
    m_maxIntegerDigits = match.captured(1).toInt();
    m_maxFractionDigits = match.captured(2).toInt();
}

void CFdtNumericControl::UpdateFromXml(const XmlNode& element)
{
    // Trim the value in the element itself before the base class reads it. A missing value is
    // treated as empty text.
    element.SetAttribute(u"value", CStringUtilities::Trim(element.AttributeValue(u"value").value_or(Text())));
    CFdtTextControl::UpdateFromXml(element);
    if (const auto type = element.AttributeValue(u"valueType")) SetValueType(*type);
}

bool CFdtNumericControl::CheckCharacter(char16_t character) const
{
    if (!m_numberType) return false;
    const QLineEdit& edit = GetEntryField();
    // The typed character replaces the selection, so check the text without it. If nothing is
    // selected, selectionLength() is 0 and nothing is removed.
    const int place = edit.hasSelectedText() ? edit.selectionStart() : edit.cursorPosition();
    QString text = edit.text().remove(place, edit.selectionLength());

    // The user may still be typing, so accept unfinished numbers such as "-", "1e" or "1e-".
    if (character == u'-' && text.isEmpty() && m_numberType->minimum < 0) return true;
    // Compares addresses, not characters. This works because the table entries point to c_real
    // itself.
    if (m_numberType->pattern == c_real) {
        const bool isExponent = character == u'e' || character == u'E';
        if (isExponent && !text.contains('e', Qt::CaseInsensitive)) return true;
        if (character == u'-' && text.endsWith('e', Qt::CaseInsensitive)) return true;
    }
    // For EUInt8 with the cursor after "25", typing 5 gives "255" and is accepted, but 6 gives
    // "256" and is rejected.
    return IsNumber(text.insert(place, QChar(character)));
}

// Requires m_numberType to be set, which CheckCharacter() ensures.
bool CFdtNumericControl::IsNumber(const QString& text) const
try {
    const QRegularExpressionMatch match = QRegularExpression(m_numberType->pattern).match(text);
    if (!match.hasMatch() || text.size() > m_numberType->maxLength) return false;
    // c_real is not anchored, so it skips a sign and ignores an exponent: "-12.5e3" counts as two
    // integer digits and one fraction digit.
    if (m_maxIntegerDigits > 0 && match.capturedLength(1) > m_maxIntegerDigits) return false;
    if (m_maxFractionDigits > 0 && match.capturedLength(2) > m_maxFractionDigits) return false;
    const double value = CConversions::to_double(FromQt(text));
    return value >= m_numberType->minimum && value <= m_numberType->maximum;
} catch (...) { // The text is not a number.
    return false;
}
