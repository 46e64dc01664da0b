// A date while it is typed, as in every date picker: three parts in the order of the locale, of which one is selected.
// What is typed takes its place, and goes on in the next one behind a separator, or when it is full.
//
// Who types a whole date may begin at any part: what has no room behind that one starts at the first.
#pragma once

#include <QDate>
#include <QLocale>
#include <QRegularExpression>
#include <QStringList>

class DateEntry
{
public:
    explicit DateEntry(const QLocale& locale);

    void SetDate(QDate date); // Forgets what was typed.
    QDate GetDate() const;    // Not valid if the three parts make none.

    void Select(int part); // From 0 to 2. What is beyond them is the nearest one.
    void Move(int count);  // To the next part, or with -1 to the one before.
    int GetSelected() const { return m_selected; }
    void Type(const QString& text);
    void TakeBack();      // The last character that was typed.
    bool IsTyped() const; // In part at least.
    void Step(int count); // So many days, months or years, whatever is selected.

    QString GetText() const; // "7 Mar 2024"
    QString GetTextOf(int part) const;
    qsizetype GetStart(int part) const; // In the whole text.

private:
    bool IsFull(int part) const;
    bool HandOut(int first);
    QRegularExpressionMatch MatchPart(int part, qsizetype start) const;
    bool Counts(QChar character) const;
    int ReadMonth(const QString& text) const;

    const QLocale m_locale;
    QStringList m_formats;    // "d", "MMM" and "yyyy",
    QStringList m_separators; // and what stands before each.

    QDate m_date;
    QStringList m_parts; // What was typed of each. Where that is nothing, the date counts.
    int m_selected = 0;

    // Since the user has selected a part:
    int m_first = 0;      // That one,
    QStringList m_before; // what had been typed until then,
    QString m_typed;      // and what he has typed. The parts follow from these three.
};
