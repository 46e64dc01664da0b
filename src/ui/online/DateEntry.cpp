#include "ui/online/DateEntry.h"

#include <algorithm>

static constexpr int c_partCount = 3, c_lastPart = 2; // The number of parts, and the index of the last part.

// Accepts digits of all scripts. Returns 0 if the text is not a number, or is too long for a part of a date.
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
        m_formats += match.captured() == "yy" ? "yyyy" : match.captured(); // "1/2/03" is ambiguous.
        m_separators += format.mid(end, match.capturedStart() - end);
        end = match.capturedEnd();
    }
    SetDate({2000, 1, 1});
}

void DateEntry::SetDate(QDate date)
{
    m_date = date;
    m_parts = QStringList(c_partCount);
    Select(m_selected);
}

// A two-digit year stands for a year from 1970 to 2069.
QDate DateEntry::GetDate() const
{
    int day = m_date.day(), month = m_date.month(), year = m_date.year();
    for (int part = 0; part < c_partCount; ++part) {
        const QString& text = m_parts[part];
        if (text.isEmpty()) continue;
        const int number = ToNumber(text);
        if (m_formats[part][0] == 'd')
            day = number;
        else if (m_formats[part][0] == 'M')
            month = number > 0 ? number : FindMonthByName(text);
        else
            year = text.size() == 4 ? number : text.size() != 2 ? 0 : number < 70 ? 2000 + number : 1900 + number;
    }
    return {year, month, day};
}

// Returns the month whose name begins with `text`, or 0 if there is no such month or more than one.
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

void DateEntry::Select(int part)
{
    m_selected = m_firstPart = std::clamp(part, 0, c_lastPart);
    m_partsBefore = m_parts;
    m_typed.clear();
}

// When a part is full, the next part is selected automatically. If the user then also types a separator or presses an
// arrow key, the selection must not move again.
void DateEntry::Move(int count)
{
    const bool hasMovedHere = count > 0 && !m_typed.isEmpty() && m_parts[m_selected] == m_partsBefore[m_selected];
    Select(hasMovedHere ? m_selected : m_selected + count);
}

void DateEntry::Type(const QString& text)
{
    if (m_typed.isEmpty() && std::ranges::none_of(text, [&](QChar each) { return IsPartCharacter(each); }))
        return Move(1);
    m_typed += text;
    if (!DistributeTypedText(m_firstPart)) DistributeTypedText(0);
}

void DateEntry::RemoveLastCharacter()
{
    m_typed.chop(1);
    if (!DistributeTypedText(m_firstPart)) DistributeTypedText(0);
}

bool DateEntry::IsTyped() const { return m_parts != QStringList(c_partCount); }

void DateEntry::Step(int count)
{
    const QDate date = GetDate().isValid() ? GetDate() : m_date;
    const QChar part = m_formats[m_selected][0];
    SetDate(part == 'd' ? date.addDays(count) : part == 'M' ? date.addMonths(count) : date.addYears(count));
}

bool DateEntry::IsFull(int part) const
{
    const QString& text = m_parts[part];
    return text.size() == (m_formats[part][0] == 'y' ? 4 : 2) && text.back().isDigit();
}

// Splits the typed text into parts, beginning with the part `first`. If the last part is full, further text replaces
// it. If some text fits into no part, appends it to the selected part, which makes the date invalid, and returns false.
bool DateEntry::DistributeTypedText(int first)
{
    m_parts = m_partsBefore;
    int part = first;
    for (qsizetype end = 0;;) {
        m_selected = std::min(part, c_lastPart);
        const auto next =
            std::find_if(m_typed.begin() + end, m_typed.end(), [&](QChar each) { return IsPartCharacter(each); });
        if (next == m_typed.end()) return true;
        const qsizetype start = next - m_typed.begin();
        if (part > c_lastPart && start == end) part = c_lastPart;
        const QRegularExpressionMatch match = part > c_lastPart ? QRegularExpressionMatch() : MatchPart(part, start);
        if (!match.hasMatch()) {
            m_parts[m_selected] += m_typed.mid(end);
            return false;
        }
        m_parts[part] = match.captured();
        end = match.capturedEnd();
        if (end < m_typed.size() || IsFull(part)) ++part;
    }
}

QRegularExpressionMatch DateEntry::MatchPart(int part, qsizetype start) const
{
    static constexpr auto c_anyScript = QRegularExpression::UseUnicodePropertiesOption;
    static const QRegularExpression s_day("\\d{1,2}", c_anyScript), s_month("\\d{1,2}|[\\pL\\pM]+", c_anyScript),
        s_year("\\d{1,4}", c_anyScript);
    const QChar kind = m_formats[part][0];
    const QRegularExpression& pattern = kind == 'd' ? s_day : kind == 'M' ? s_month : s_year;
    return pattern.match(m_typed, start, QRegularExpression::NormalMatch,
                         QRegularExpression::AnchorAtOffsetMatchOption);
}

// Returns false for separators. Digits always belong to a part. Letters belong to a part only if the locale has names
// for the months. Otherwise they are separators, such as words for "year" and "month" after the numbers.
bool DateEntry::IsPartCharacter(QChar character) const
{
    return character.isDigit() || (character.isLetter() && m_locale.monthName(12).front().isLetter());
}

QString DateEntry::GetTextOf(int part) const
{
    return m_parts[part].isEmpty() ? m_locale.toString(m_date, m_formats[part]) : m_parts[part];
}

QString DateEntry::GetText() const
{
    QString text;
    for (int part = 0; part < c_partCount; ++part)
        text += m_separators[part] + GetTextOf(part);
    return text;
}

qsizetype DateEntry::GetStartOf(int part) const
{
    qsizetype start = m_separators[part].size();
    for (int before = 0; before < part; ++before)
        start += m_separators[before].size() + GetTextOf(before).size();
    return start;
}
