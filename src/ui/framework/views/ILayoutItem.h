// The interface through which a layout manager measures and moves a control.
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

    // In a CSingleColumnLayout, neighboring items with a group type other than 0 share a row. Items with group type 0
    // get a row of their own.
    int GetGroupType() const { return m_groupType; }
    void SetGroupType(int type) { m_groupType = type; }

private:
    int m_groupType = 0;
};
