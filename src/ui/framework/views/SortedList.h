// A list that the user can sort by clicking a column header.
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

    // Makes the columns wide enough for their content. Must be called after adding, changing or removing rows.
    void FitColumnWidths();

private:
    void SortByColumn(int column);
    void SetSortIndicator(int column);
    // New rows are added at the end, so the list is no longer sorted.
    void rowsInserted(const QModelIndex& parent, int first, int last) override;
    void StretchLastColumn();
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;

    int m_sortColumn = -1; // -1 if the list is not sorted.
    bool m_isAscending = false;
    std::vector<int> m_minimumWidths; // For each column, the width that its header needs.
    // The last column is always wide enough for its header and its longest text. If the list is too narrow for that,
    // the user can scroll.
    int m_minimumLastColumnWidth = 0;
};
