// A list with several columns. The user can sort it by clicking a column header. The first column is sorted by
// SortedRow::sortKey, and the other columns by their text. New rows are added at the end, and the header then no longer
// shows a sort order.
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

    // Must be called after rows have been added, changed or removed, so that the columns are wide enough for their
    // texts.
    void FitColumns();

private:
    void SortBy(int column);
    void SetSortIndicator(int column);
    void rowsInserted(const QModelIndex& parent, int first, int last) override;
    void StretchLastColumn();
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;

    int m_sortColumn = -1; // -1 if the list is not sorted.
    bool m_isAscending = false;
    std::vector<int> m_minimumWidths; // One width per column, wide enough for the header.
    int m_lastWidth = 0; // The width that the last column needs. If there is space left, the column becomes wider.
};
