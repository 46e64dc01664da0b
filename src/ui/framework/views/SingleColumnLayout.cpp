/*
 * Walks the items in the order they were added and places each below or beside the previous one,
 * then passes the total size to the view. SetLayoutTarget must supply the view before DoLayout
 * runs.
 */
#include "ui/framework/views/SingleColumnLayout.h"

#include "ui/framework/views/IApplicationViewLayout.h"
#include "ui/framework/views/ILayoutItem.h"

#include <QRect>

#include <algorithm>

static constexpr int c_margin = 22, c_gap = 8, c_top = 12;

void CSingleColumnLayout::AddItem(ILayoutItem* item)
{
    if (item) m_items.push_back(item);
}

void CSingleColumnLayout::DoLayout()
{
    // This starting row puts the first item at x = 22 and y = 0 + 12 + 8 = 20.
    QRect last(0, 0, 0, c_top);
    QSize content(c_margin, c_top);
    bool isInGroup = false;
    for (ILayoutItem* item : m_items) {
        // An item joins the row only if the item before it was in a group too, so the first item
        // of a run still starts a new row.
        const bool isBesidePrevious = item->GetGroupType() != 0 && isInGroup;
        isInGroup = item->GetGroupType() != 0;
        if (isBesidePrevious)
            item->MoveTo(last.x() + last.width() + c_margin, last.y());
        else
            item->MoveTo(c_margin, last.y() + last.height() + c_gap);
        const QSize size = item->GetSize();
        const int groupHeight = isBesidePrevious ? std::max(last.height(), size.height()) : size.height();
        // The next row starts below the tallest control in the group.
        last = {item->GetPosition(), QSize(size.width(), groupHeight)};
        content = {std::max(content.width(), last.x() + last.width()), content.height() + c_gap + size.height()};
    }
    m_view->SetContentSize(content);
}
