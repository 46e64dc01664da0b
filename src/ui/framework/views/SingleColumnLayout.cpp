#include "ui/framework/views/SingleColumnLayout.h"

#include "ui/framework/views/IApplicationViewLayout.h"
#include "ui/framework/views/ILayoutItem.h"

#include <QRect>

#include <algorithm>

static constexpr int c_margin = 22, c_gap = 8, c_top = 12;

void CSingleColumnLayout::AddItem(ILayoutItem* item)
{
    if (!item) return;
    m_items.push_back(item);
    m_widestItem = std::max(m_widestItem, item->GetSize().width());
    m_totalHeight += c_gap + item->GetSize().height();
}

void CSingleColumnLayout::DoLayout()
{
    QRect last(0, 0, 0, c_top);
    int width = m_widestItem + c_margin;
    bool isInGroup = false;
    for (ILayoutItem* item : m_items) {
        const bool isBeside = item->GetGroupType() != 0 && isInGroup;
        isInGroup = item->GetGroupType() != 0;
        if (isBeside)
            item->MoveTo(last.x() + last.width() + c_margin, last.y());
        else
            item->MoveTo(c_margin, last.y() + last.height() + c_gap);
        last = {item->GetPosition(), item->GetSize()};
        width = std::max(width, last.x() + last.width()); // A group may need more than its widest item.
    }
    m_target->SetContentSize({width, m_totalHeight});
}
