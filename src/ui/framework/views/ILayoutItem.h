// Something that a layout manager places: a control in a view. Items with a group type other than 0 stand side by side.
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

    int GetGroupType() const { return m_groupType; }
    void SetGroupType(int type) { m_groupType = type; }

private:
    int m_groupType = 0;
};
