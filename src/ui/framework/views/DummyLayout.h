// A layout manager that does not move the controls, because the layout description already defines their positions. It
// only makes the content of the view large enough for all of them.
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
