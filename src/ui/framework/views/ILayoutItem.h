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

    // In a CSingleColumnLayout, neighboring items share a row unless their group type is 0.
    int GetGroupType() const { return m_groupType; }
    void SetGroupType(int type) { m_groupType = type; }

private:
    int m_groupType = 0;
};
