// The text of a date field while the user is editing it, split into day, month and year.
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

    void SelectPart(int part);     // Values outside 0 to 2 are clamped.
    void MoveSelection(int count); // 1 selects the next part, and -1 the previous part.
    int GetSelectedPart() const { return m_selectedPart; }

    // Enters `text` in the selected part (day, month or year). Also accepts a complete date that the user pasted.
    // Selects the next part if the selected part is complete or followed by a separator.
    void EnterText(const QString& text);
    void RemoveLastCharacter(); // Removes only characters typed since the last SelectPart() call.
    bool HasTypedText() const;
    void AddToSelectedPart(int amount);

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
    QStringList m_separators;  // The text in front of each part, such as the "." in "7.3.2024".

    QDate m_date;

    // The day, month and year that the user typed, in the locale's order. Empty parts are taken from m_date.
    QStringList m_typedParts;
    int m_selectedPart = 0;

    // The values of m_selectedPart and m_typedParts before the user typed m_typedText.
    int m_partBeforeTyping = 0;
    QStringList m_previousTypedParts;

    QString m_typedText; // What the user has typed since the last SelectPart().
};
