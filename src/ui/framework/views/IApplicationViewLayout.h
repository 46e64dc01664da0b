// Through this interface, a layout manager tells its view how large the content is.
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
