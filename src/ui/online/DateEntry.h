// The content of a date field while the user edits it. The user can type the day, month or year, or a complete date.
#pragma once

#include <QDate>
#include <QLocale>
#include <QRegularExpression>
#include <QStringList>

class DateEntry
{
public:
    explicit DateEntry(const QLocale& locale);

    void SetDate(QDate date); // Discards the typed text.
    QDate GetDate() const;    // Returns an invalid date if the typed text is not a date.

    void SelectPart(int part);     // 0 to 2. Values outside this range are clamped.
    void MoveSelection(int count); // 1 selects the next part, and -1 the previous part.
    int GetSelectedPart() const { return m_selectedPart; }
    // Adds typed or pasted text. A separator or a complete day, month or year selects the next part.
    void EnterText(const QString& text);
    void RemoveLastCharacter(); // Removes the last character typed since SelectPart(). Does nothing if there is none.
    bool HasTypedText() const;
    void AddToSelectedPart(int amount); // Adds `amount` days, months or years, depending on the selected part.

    QString GetText() const; // Returns the complete text of the field, for example "7 Mar 2024".
    QString GetPartText(int part) const;
    qsizetype GetPartStart(int part) const; // Returns the position of the part in GetText().

private:
    bool IsPartFull(int part) const;
    bool SplitTypedText(int firstPart);
    QRegularExpressionMatch MatchPartInTypedText(int part, qsizetype start) const;
    bool IsDatePartCharacter(QChar character) const;
    int FindMonthByName(const QString& text) const;

    const QLocale m_locale;
    QStringList m_partFormats; // The QDate format of each part, for example "d", "MMM" and "yyyy".
    QStringList m_separators;  // The text before each part.

    QDate m_date;
    QStringList m_typedParts; // The typed text of each part. A part without typed text shows the value from m_date.
    int m_selectedPart = 0;

    // The state before the user typed m_typedText. RemoveLastCharacter() restores this state and then enters the text
    // again, without the last character.
    int m_partBeforeTyping = 0;
    QStringList m_previousTypedParts;

    QString m_typedText; // Everything typed since the last SelectPart().
};
