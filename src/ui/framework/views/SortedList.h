// A list with columns, which the user sorts by a click on a header: by the numbers of the rows in the first column, by
// the text in the others. New rows stand at the end; then the header shows no order any more.
#pragma once

#include "platform/Text.h"

#include <QTreeWidget>

#include <vector>

struct SortedRow : QTreeWidgetItem
{
    SortedRow() { setTextAlignment(0, Qt::AlignCenter); }

    int number = 0; // For the first column, which may show another text.

private:
    bool operator<(const QTreeWidgetItem& other) const override;
};

class CSortedList final : public QTreeWidget
{
public:
    CSortedList(QWidget* parent, const std::vector<Text>& headers);

    // Whoever changes the rows calls it afterwards, so that no text is cut off.
    void FitColumns();

private:
    void SortBy(int column);
    void ShowOrder(int column);
    void rowsInserted(const QModelIndex& parent, int first, int last) override;
    void StretchLastColumn();
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;

    int m_sortColumn = -1; // Whose order the rows have; -1: none.
    bool m_isAscending = false;
    std::vector<int> m_leastWidths; // Of the columns.
    int m_lastWidth = 0;            // That the last column needs. It takes what is left, too.
};
