// Leaves every control where the layout description has put it, and makes the content large enough for all.
#pragma once

#include "ui/framework/views/ILayoutManager.h"

#include <QSize>

#include <vector>

class CDummyLayout final : public ILayoutManager
{
public:
    void AddItem(ILayoutItem* item) override;
    void DoLayout() override;
    void SetLayoutTarget(IApplicationViewLayout* target) override { m_target = target; }

private:
    void MakeRoomFor(const ILayoutItem& item);

    std::vector<ILayoutItem*> m_items;
    QSize m_contentSize{0, 0};
    IApplicationViewLayout* m_target = nullptr;
};
