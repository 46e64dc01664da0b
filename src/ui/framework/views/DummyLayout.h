// A layout manager that leaves the controls where the layout description places them.
#pragma once

#include "ui/framework/views/ILayoutManager.h"

#include <QSize>

#include <vector>

class CDummyLayout final : public ILayoutManager
{
public:
    void AddItem(ILayoutItem* item) override;
    void DoLayout() override;
    void SetLayoutTarget(IApplicationViewLayout* view) override { m_view = view; }

private:
    void ExtendContentSize(const ILayoutItem& item);

    std::vector<ILayoutItem*> m_items;
    QSize m_contentSize{0, 0};
    IApplicationViewLayout* m_view = nullptr;
};
