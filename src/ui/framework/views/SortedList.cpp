#include "ui/framework/views/SortedList.h"

#include "ui/framework/QtText.h"

#include <QFocusEvent>
#include <QHeaderView>
#include <QPainter>
#include <QStyledItemDelegate>

#include <algorithm>

// Qt calls it the other way round: its arrow for an ascending order points down.
static constexpr Qt::SortOrder c_arrowUp = Qt::DescendingOrder;
static constexpr Qt::SortOrder c_arrowDown = Qt::AscendingOrder;

bool SortedRow::operator<(const QTreeWidgetItem& other) const
{
    const int column = treeWidget()->header()->sortIndicatorSection();
    if (column == 0) return number < static_cast<const SortedRow&>(other).number;
    return CompareFoldingAToZ(FromQt(text(column)), FromQt(other.text(column))) < 0;
}

namespace {

// Gives the texts some room, and each cell its part of the grid.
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
        QStyledItemDelegate::paint(painter, option, index);
        QColor line = option.palette.color(QPalette::Text); // The style's own can hardly be seen on a dark ground.
        line.setAlpha(50);
        const QRect& cell = option.rect;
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
    header()->setStretchLastSection(false); // That would also make it narrower than its texts.
    header()->setSectionsMovable(false);
    header()->setSectionsClickable(true);
    header()->setSortIndicatorShown(true);
    ShowOrder(-1);
    for (int column = 0; column < columnCount(); ++column) {
        headerItem()->setText(column, ToQt(headers[static_cast<std::size_t>(column)]));
        constexpr int c_room = 45;
        m_leastWidths.push_back(fontMetrics().horizontalAdvance(headerItem()->text(column)) + c_room);
    }
    headerItem()->setTextAlignment(0, Qt::AlignCenter);
    connect(header(), &QHeaderView::sectionClicked, this, [this](int column) { SortBy(column); });
    FitColumns();
}

void CSortedList::SortBy(int column)
{
    m_isAscending = column != m_sortColumn || !m_isAscending;
    ShowOrder(column);
    invisibleRootItem()->sortChildren(column, m_isAscending ? Qt::AscendingOrder : Qt::DescendingOrder);
    viewport()->update();
}

void CSortedList::ShowOrder(int column)
{
    m_sortColumn = column;
    header()->setSortIndicator(column, m_isAscending ? c_arrowUp : c_arrowDown);
}

void CSortedList::rowsInserted(const QModelIndex& parent, int first, int last)
{
    QTreeWidget::rowsInserted(parent, first, last);
    ShowOrder(-1);
}

void CSortedList::FitColumns()
{
    for (int column = 0; column < columnCount(); ++column) {
        resizeColumnToContents(column);
        m_lastWidth = std::max(columnWidth(column), m_leastWidths[static_cast<std::size_t>(column)]);
        setColumnWidth(column, m_lastWidth);
    }
    StretchLastColumn();
}

void CSortedList::StretchLastColumn()
{
    const int last = columnCount() - 1;
    setColumnWidth(last, std::max(m_lastWidth, viewport()->width() - header()->sectionPosition(last)));
}

void CSortedList::resizeEvent(QResizeEvent* event)
{
    QTreeWidget::resizeEvent(event);
    StretchLastColumn();
}

// The column by which the list is sorted has a faint tint, down to the bottom.
void CSortedList::paintEvent(QPaintEvent* event)
{
    if (m_sortColumn >= 0) {
        QColor tint = palette().color(QPalette::Highlight);
        tint.setAlpha(20);
        QPainter(viewport())
            .fillRect(columnViewportPosition(m_sortColumn), 0, columnWidth(m_sortColumn), height(), tint);
    }
    QTreeWidget::paintEvent(event);
}

// Qt makes the first row current without selecting it, and the keys could never select an only one.
void CSortedList::focusInEvent(QFocusEvent* event)
{
    QTreeWidget::focusInEvent(event);
    if (event->reason() != Qt::MouseFocusReason && currentItem()) currentItem()->setSelected(true);
}
