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

// Enlarges the content of the view to fit all controls. Never shrinks the content.
void CDummyLayout::DoLayout()
{
    for (const ILayoutItem* item : m_items)
        ExtendContentSize(*item);
    m_view->SetContentSize(m_contentSize);
}
