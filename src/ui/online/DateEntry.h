// The content of a date field while the user edits it. A date has three parts (day, month and year) in the order of the
// locale, and one of them is selected. Typed text replaces the selected part. The next part is selected when the user
// types a separator, or when the selected part is full.
//
// The user can type a complete date while any part is selected. If the typed text does not fit into the selected part
// and the parts after it, it is entered from the first part on instead.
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

    void SelectPart(int part);     // From 0 to 2. Other values select the first or the last part.
    void MoveSelection(int count); // 1 selects the next part, and -1 the previous part.
    int GetSelectedPart() const { return m_selectedPart; }
    void EnterText(const QString& text);
    void RemoveLastCharacter();         // Removes the last character that was typed since a part was selected.
    bool HasTypedText() const;          // Returns true if the user has typed at least one part.
    void ChangeSelectedPart(int count); // Adds `count` days, months or years, depending on the selected part.

    QString GetText() const; // Returns the complete text of the field, for example "7 Mar 2024".
    QString GetPartText(int part) const;
    qsizetype GetPartStart(int part) const; // Returns the position of the part in the result of GetText.

private:
    bool IsPartFull(int part) const;
    bool DistributeTypedText(int firstPart);
    QRegularExpressionMatch MatchPart(int part, qsizetype start) const;
    bool IsPartCharacter(QChar character) const;
    int FindMonthByName(const QString& text) const;

    const QLocale m_locale;
    QStringList m_partFormats; // The QDate format of each part, for example "d", "MMM" and "yyyy".
    QStringList m_separators;  // The text before each part.

    QDate m_date;
    QStringList m_typedParts; // The typed text of each part. A part without typed text shows the value from m_date.
    int m_selectedPart = 0;

    // The user's input since they last selected a part. m_typedParts and m_selectedPart are calculated from these
    // members.
    int m_partSelectedByUser = 0;        // The part that the user selected.
    QStringList m_typedPartsAtSelection; // The value of m_typedParts when the user selected that part.
    QString m_typedText;                 // The text that the user has typed since then.
};
