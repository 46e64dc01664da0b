/*
 * Sorts the rows when a column header is clicked, and marks the sorted column with an arrow and a
 * tint. SortByColumn first stores the column in the header's sort indicator and then sorts,
 * because the row comparison reads the column back from there. Inserting rows removes the mark
 * until the next click. Column widths are computed separately: FitColumnWidths measures the
 * content, and StretchLastColumn lets the last column fill the rest of the viewport.
 */
#include "ui/framework/views/SortedList.h"

#include "ui/framework/QtText.h"

#include <QFocusEvent>
#include <QHeaderView>
#include <QPainter>
#include <QStyledItemDelegate>

#include <algorithm>

// Qt draws a down arrow for ascending order, so these constants only look swapped.
static constexpr Qt::SortOrder c_arrowUp = Qt::DescendingOrder;
static constexpr Qt::SortOrder c_arrowDown = Qt::AscendingOrder;

// The operator gets no column, so it asks the header, which means that the row must already belong
// to a list. Column 0 casts the other row without a check, so a list that is sorted may contain
// only SortedRow items.
bool SortedRow::operator<(const QTreeWidgetItem& other) const
{
    const int column = treeWidget()->header()->sortIndicatorSection();
    if (column == 0) return sortKey < static_cast<const SortedRow&>(other).sortKey;
    return CompareIgnoringAsciiCase(FromQt(text(column)), FromQt(other.text(column))) < 0;
}

namespace {

// Adds grid lines and some space around the text of each cell.
struct RowDelegate final : QStyledItemDelegate
{
    using QStyledItemDelegate::QStyledItemDelegate;
    QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override
    {
        const QSize text = QStyledItemDelegate::sizeHint(option, index);
        return {text.width() + 12, std::max(text.height(), 24)};
    }
    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override
    {
        // The lines are drawn last so that the background of a selected cell does not cover them.
        QStyledItemDelegate::paint(painter, option, index);
        // Qt's grid color is hard to see on some dark backgrounds, so use a faint text color.
        QColor line = option.palette.color(QPalette::Text);
        line.setAlpha(50);
        const QRect& cell = option.rect;
        // Each cell draws only its bottom and right edges, so neighboring cells do not produce
        // double lines. In a cell with top 0 and height 24, the horizontal line is at y = 23.
        painter->fillRect(cell.left(), cell.bottom(), cell.width(), 1, line);
        painter->fillRect(cell.right(), cell.top(), 1, cell.height(), line);
    }
};

} // namespace

CSortedList::CSortedList(QWidget* parent, const std::vector<Text>& headers) : QTreeWidget(parent)
{
    setRootIsDecorated(false);
    setUniformRowHeights(true);
    setAllColumnsShowFocus(true);
    setItemDelegate(new RowDelegate(this));
    setColumnCount(static_cast<int>(headers.size()));
    // Qt's own option can make the last column too narrow, so StretchLastColumn() replaces it.
    header()->setStretchLastSection(false);
    header()->setSectionsMovable(false);
    header()->setSectionsClickable(true);
    header()->setSortIndicatorShown(true);
    SetSortIndicator(-1);
    for (int column = 0; column < columnCount(); ++column) {
        headerItem()->setText(column, ToQt(headers[static_cast<std::size_t>(column)]));
        constexpr int c_room = 45;
        m_minimumWidths.push_back(fontMetrics().horizontalAdvance(headerItem()->text(column)) + c_room);
    }
    headerItem()->setTextAlignment(0, Qt::AlignCenter);
    connect(header(), &QHeaderView::sectionClicked, this, [this](int column) { SortByColumn(column); });
    FitColumnWidths();
}

void CSortedList::SortByColumn(int column)
{
    // Another column starts in ascending order, and the same column reverses its order. Clicks on
    // columns 1, 1 and 2 sort ascending, descending and ascending. After new rows the stored
    // column is -1, so the next click sorts ascending.
    m_isAscending = column != m_sortColumn || !m_isAscending;
    SetSortIndicator(column);
    invisibleRootItem()->sortChildren(column, m_isAscending ? Qt::AscendingOrder : Qt::DescendingOrder);
    viewport()->update();
}

void CSortedList::SetSortIndicator(int column)
{
    m_sortColumn = column;
    header()->setSortIndicator(column, m_isAscending ? c_arrowUp : c_arrowDown);
}

void CSortedList::rowsInserted(const QModelIndex& parent, int first, int last)
{
    QTreeWidget::rowsInserted(parent, first, last);
    SetSortIndicator(-1);
}

void CSortedList::FitColumnWidths()
{
    for (int column = 0; column < columnCount(); ++column) {
        resizeColumnToContents(column);
        // The member is overwritten for each column, so after the loop it holds the value of the
        // last one, which StretchLastColumn() needs.
        m_minimumLastColumnWidth = std::max(columnWidth(column), m_minimumWidths[static_cast<std::size_t>(column)]);
        setColumnWidth(column, m_minimumLastColumnWidth);
    }
    StretchLastColumn();
}

void CSortedList::StretchLastColumn()
{
    const int last = columnCount() - 1;
    // If the last column starts at 250 and needs 100 pixels, a viewport of 400 gives it 150. A
    // viewport of 300 would leave only 50, so it keeps 100 and the list scrolls horizontally.
    setColumnWidth(last, std::max(m_minimumLastColumnWidth, viewport()->width() - header()->sectionPosition(last)));
}

void CSortedList::resizeEvent(QResizeEvent* event)
{
    QTreeWidget::resizeEvent(event);
    StretchLastColumn();
}

// Highlights the column by which the list is sorted.
void CSortedList::paintEvent(QPaintEvent* event)
{
    if (m_sortColumn >= 0) {
        QColor tint = palette().color(QPalette::Highlight);
        tint.setAlpha(20);
        // The temporary painter ends with this statement, before the base class starts its own
        // painter on the viewport. Painting the tint first keeps it behind the text.
        QPainter(viewport())
            .fillRect(columnViewportPosition(m_sortColumn), 0, columnWidth(m_sortColumn), height(), tint);
    }
    QTreeWidget::paintEvent(event);
}

// The arrow keys cannot select the only row of a list, so select the row here.
void CSortedList::focusInEvent(QFocusEvent* event)
{
    QTreeWidget::focusInEvent(event);
    if (event->reason() != Qt::MouseFocusReason && currentItem()) currentItem()->setSelected(true);
}
