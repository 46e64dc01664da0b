// The part of a view that handles its layout. The layout manager sets the size of the content here.
#pragma once

#include <QSize>

#include <memory>

class ILayoutManager;

class IApplicationViewLayout
{
public:
    virtual ILayoutManager* GetLayoutManager() const = 0; // Returns null if the view has no layout manager.
    virtual void SetLayoutManager(std::unique_ptr<ILayoutManager> manager) = 0;
    virtual void SetContentSize(QSize size) = 0; // If the content is larger than the view, the user can scroll.

protected:
    ~IApplicationViewLayout() = default;
};
