// Arranges the controls of a view, and tells the view how large its content is.
#pragma once

class IApplicationViewLayout;
class ILayoutItem;

class ILayoutManager
{
public:
    virtual ~ILayoutManager() = default;
    virtual void AddItem(ILayoutItem* item) = 0;
    virtual void DoLayout() = 0;
    virtual void SetLayoutTarget(IApplicationViewLayout* view) = 0;
};
