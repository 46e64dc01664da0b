// A control in a view, as the layout manager sees it.
#pragma once

#include <QPoint>
#include <QSize>

class ILayoutItem
{
public:
    virtual ~ILayoutItem() = default;
    virtual QSize GetSize() const = 0;
    virtual QPoint GetPosition() const = 0;
    virtual void MoveTo(int x, int y) = 0;

    // 0 means that the item is on its own. CSingleColumnLayout puts neighboring items with any other value side by side
    // in one row.
    int GetGroupType() const { return m_groupType; }
    void SetGroupType(int type) { m_groupType = type; }

private:
    int m_groupType = 0;
};
