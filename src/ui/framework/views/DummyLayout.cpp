#include "ui/framework/views/DummyLayout.h"

#include "ui/framework/views/IApplicationViewLayout.h"
#include "ui/framework/views/ILayoutItem.h"

void CDummyLayout::ExtendContentSize(const ILayoutItem& item)
{
    const QPoint position = item.GetPosition();
    const QSize size = item.GetSize();
    m_contentSize = m_contentSize.expandedTo({position.x() + size.width(), position.y() + size.height()});
}

void CDummyLayout::AddItem(ILayoutItem* item)
{
    if (!item) return;
    m_items.push_back(item);
    ExtendContentSize(*item);
}

// Makes the content of the view large enough for all controls. It never gets smaller again.
void CDummyLayout::DoLayout()
{
    for (const ILayoutItem* item : m_items)
        ExtendContentSize(*item);
    m_view->SetContentSize(m_contentSize);
}
