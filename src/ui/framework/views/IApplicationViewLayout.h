// A view as its layout manager sees it.
#pragma once

#include <QSize>

#include <memory>

class ILayoutManager;

class IApplicationViewLayout
{
public:
    virtual ILayoutManager* GetLayoutManager() const = 0; // Null if it has none.
    virtual void SetLayoutManager(std::unique_ptr<ILayoutManager> manager) = 0;
    virtual void SetContentSize(QSize size) = 0; // Over which the view scrolls.

protected:
    ~IApplicationViewLayout() = default;
};
