// Places the controls of one view and sets the content size of the view.
#pragma once

class IApplicationViewLayout;
class ILayoutItem;

class ILayoutManager
{
public:
    virtual ~ILayoutManager() = default;
    virtual void AddItem(ILayoutItem* item) = 0;
    virtual void DoLayout() = 0;
    virtual void SetLayoutTarget(IApplicationViewLayout* target) = 0;
};
