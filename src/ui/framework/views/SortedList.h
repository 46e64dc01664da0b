// A list with several columns. The user can sort it by clicking the header of a column. The first column is sorted by
// SortedRow::sortKey, and the others by their text. When a row is added, it appears at the end, and the header no
// longer shows a sort order.
#pragma once

#include "platform/Text.h"

#include <QTreeWidget>

#include <vector>

struct SortedRow : QTreeWidgetItem
{
    SortedRow() { setTextAlignment(0, Qt::AlignCenter); }

    int sortKey = 0; // The first column is sorted by this value instead of its text.

private:
    bool operator<(const QTreeWidgetItem& other) const override;
};

class CSortedList final : public QTreeWidget
{
public:
    CSortedList(QWidget* parent, const std::vector<Text>& headers);

    // Makes the columns wide enough for their texts. Must be called after rows have been added, changed or removed.
    void FitColumnWidths();

private:
    void SortByColumn(int column);
    void SetSortIndicator(int column);
    void rowsInserted(const QModelIndex& parent, int first, int last) override;
    void StretchLastColumn();
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;

    int m_sortColumn = -1; // The column by which the list is sorted, or -1.
    bool m_isAscending = false;
    std::vector<int> m_minimumWidths; // For each column, the width that its header needs.
    int m_lastColumnWidth = 0; // The width that the last column needs. The column is wider if there is space left.
};
