// An item that a layout manager can place, which is a control in a view. CSingleColumnLayout places consecutive items
// side by side if their group types are not 0.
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
