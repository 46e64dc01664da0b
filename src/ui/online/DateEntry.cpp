#include "ui/online/DateEntry.h"

#include <algorithm>

static constexpr int c_partCount = 3, c_lastPart = 2; // Day, month and year, in the locale's order.

// Accepts digits from any writing system, such as Arabic. Returns 0 if `text` is not a number or is too long.
static int ToNumber(const QString& text)
{
    int number = 0;
    for (const QChar digit : text) {
        if (!digit.isDigit() || number > 9999) return 0;
        number = 10 * number + digit.digitValue();
    }
    return number;
}

DateEntry::DateEntry(const QLocale& locale) : m_locale(locale)
{
    static const QRegularExpression s_quoted("'[^']*'"), s_part("d+|M+|y+");
    const QString format = locale.dateFormat(QLocale::ShortFormat).remove(s_quoted);
    qsizetype end = 0;
    for (int part = 0; part < c_partCount; ++part) {
        const QRegularExpressionMatch match = s_part.match(format, end);
        // Show the year with four digits, because a date such as "1/2/03" is ambiguous.
        m_partFormats += match.captured() == "yy" ? "yyyy" : match.captured();
        m_separators += format.mid(end, match.capturedStart() - end);
        end = match.capturedEnd();
    }
    SetDate({2000, 1, 1});
}

void DateEntry::SetDate(QDate date)
{
    m_date = date;
    m_typedParts = QStringList(c_partCount);
    SelectPart(m_selectedPart);
}

// A two-digit year means 1970 to 2069: 70 is 1970, and 69 is 2069.
QDate DateEntry::GetDate() const
{
    int day = m_date.day(), month = m_date.month(), year = m_date.year();
    for (int part = 0; part < c_partCount; ++part) {
        const QString& text = m_typedParts[part];
        if (text.isEmpty()) continue;
        const int number = ToNumber(text);
        if (m_partFormats[part][0] == 'd')
            day = number;
        else if (m_partFormats[part][0] == 'M')
            month = number > 0 ? number : FindMonthByName(text);
        else
            year = text.size() == 4 ? number : text.size() != 2 ? 0 : number < 70 ? 2000 + number : 1900 + number;
    }
    return {year, month, day};
}

// Returns the month whose name starts with `text`, or 0 if no month or several months match.
int DateEntry::FindMonthByName(const QString& text) const
{
    int found = 0;
    for (int month = 1; month <= 12; ++month) {
        const auto hasMatchingName = [&](QLocale::FormatType format) {
            return m_locale.monthName(month, format).startsWith(text, Qt::CaseInsensitive);
        };
        if (!hasMatchingName(QLocale::LongFormat) && !hasMatchingName(QLocale::ShortFormat)) continue;
        if (found > 0) return 0;
        found = month;
    }
    return found;
}

void DateEntry::SelectPart(int part)
{
    m_selectedPart = m_partBeforeTyping = std::clamp(part, 0, c_lastPart);
    m_previousTypedParts = m_typedParts;
    m_typedText.clear();
}

void DateEntry::MoveSelection(int count)
{
    // When the user has typed a complete day, month or year, the next part is selected automatically. If the user then
    // also presses an arrow key to move to that part, ignore the key press.
    const bool hasMovedHere =
        count > 0 && !m_typedText.isEmpty() && m_typedParts[m_selectedPart] == m_previousTypedParts[m_selectedPart];
    SelectPart(hasMovedHere ? m_selectedPart : m_selectedPart + count);
}

void DateEntry::EnterText(const QString& text)
{
    if (m_typedText.isEmpty() && std::ranges::none_of(text, [&](QChar each) { return IsDatePartCharacter(each); }))
        return MoveSelection(1);
    m_typedText += text;
    if (!SplitTypedText(m_partBeforeTyping)) SplitTypedText(0);
}

void DateEntry::RemoveLastCharacter()
{
    m_typedText.chop(1);
    if (!SplitTypedText(m_partBeforeTyping)) SplitTypedText(0);
}

bool DateEntry::HasTypedText() const { return m_typedParts != QStringList(c_partCount); }

void DateEntry::AddToSelectedPart(int amount)
{
    const QDate date = GetDate().isValid() ? GetDate() : m_date;
    const QChar part = m_partFormats[m_selectedPart][0];
    SetDate(part == 'd' ? date.addDays(amount) : part == 'M' ? date.addMonths(amount) : date.addYears(amount));
}

bool DateEntry::IsPartFull(int part) const
{
    const QString& text = m_typedParts[part];
    return text.size() == (m_partFormats[part][0] == 'y' ? 4 : 2) && text.back().isDigit();
}

// Splits m_typedText into day, month and year. Returns false if some of the text cannot belong to a date.
bool DateEntry::SplitTypedText(int firstPart)
{
    m_typedParts = m_previousTypedParts;
    int part = firstPart;
    for (qsizetype end = 0;;) {
        m_selectedPart = std::min(part, c_lastPart);
        const auto next = std::find_if(m_typedText.begin() + end, m_typedText.end(),
                                       [&](QChar each) { return IsDatePartCharacter(each); });
        if (next == m_typedText.end()) return true;
        const qsizetype start = next - m_typedText.begin();
        // If the user keeps typing after a complete date, the new text replaces the last part.
        if (part > c_lastPart && start == end) part = c_lastPart;
        const QRegularExpressionMatch match =
            part > c_lastPart ? QRegularExpressionMatch() : MatchPartInTypedText(part, start);
        if (!match.hasMatch()) {
            // Keep invalid text visible, so that the user can correct it.
            m_typedParts[m_selectedPart] += m_typedText.mid(end);
            return false;
        }
        m_typedParts[part] = match.captured();
        end = match.capturedEnd();
        if (end < m_typedText.size() || IsPartFull(part)) ++part;
    }
}

QRegularExpressionMatch DateEntry::MatchPartInTypedText(int part, qsizetype start) const
{
    static constexpr auto c_anyScript = QRegularExpression::UseUnicodePropertiesOption;
    static const QRegularExpression s_day("\\d{1,2}", c_anyScript), s_month("\\d{1,2}|[\\pL\\pM]+", c_anyScript),
        s_year("\\d{1,4}", c_anyScript);
    const QChar kind = m_partFormats[part][0];
    const QRegularExpression& pattern = kind == 'd' ? s_day : kind == 'M' ? s_month : s_year;
    return pattern.match(m_typedText, start, QRegularExpression::NormalMatch,
                         QRegularExpression::AnchorAtOffsetMatchOption);
}

// Letters can be part of a date, except in locales that number the months, such as Japanese.
bool DateEntry::IsDatePartCharacter(QChar character) const
{
    return character.isDigit() || (character.isLetter() && m_locale.monthName(12).front().isLetter());
}

QString DateEntry::GetPartText(int part) const
{
    return m_typedParts[part].isEmpty() ? m_locale.toString(m_date, m_partFormats[part]) : m_typedParts[part];
}

QString DateEntry::GetText() const
{
    QString text;
    for (int part = 0; part < c_partCount; ++part)
        text += m_separators[part] + GetPartText(part);
    return text;
}

qsizetype DateEntry::GetPartStart(int part) const
{
    qsizetype start = m_separators[part].size();
    for (int before = 0; before < part; ++before)
        start += m_separators[before].size() + GetPartText(before).size();
    return start;
}
