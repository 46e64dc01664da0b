// A list that the user can sort by clicking a column header.
#pragma once

#include "platform/Text.h"

#include <QTreeWidget>

#include <vector>

struct SortedRow : QTreeWidgetItem
{
    SortedRow() { setTextAlignment(0, Qt::AlignCenter); }

    // The first column contains numbers, so it is sorted by this value, not by its text.
    int sortKey = 0;

private:
    bool operator<(const QTreeWidgetItem& other) const override;
};

class CSortedList final : public QTreeWidget
{
public:
    CSortedList(QWidget* parent, const std::vector<Text>& headers);

    // Makes the columns wide enough for their content. Call this whenever rows have been added, changed or removed.
    void FitColumnWidths();

private:
    void SortByColumn(int column);
    void SetSortIndicator(int column);

    // Removes the sort arrow, because new rows are not sorted.
    void rowsInserted(const QModelIndex& parent, int first, int last) override;
    void StretchLastColumn();
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;

    int m_sortColumn = -1; // -1 if the list is not sorted.
    bool m_isAscending = false;
    std::vector<int> m_minimumWidths; // For each column, the width that its header needs.

    // The width that the last column needs for its header and its longest text.
    int m_minimumLastColumnWidth = 0;
};
