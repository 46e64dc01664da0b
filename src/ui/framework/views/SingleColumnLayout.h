// Stacks controls vertically, but places the controls of a group side by side.
#pragma once

#include "ui/framework/views/ILayoutManager.h"

#include <vector>

class CSingleColumnLayout final : public ILayoutManager
{
public:
    void AddItem(ILayoutItem* item) override;
    void DoLayout() override;
    void SetLayoutTarget(IApplicationViewLayout* view) override { m_view = view; }

private:
    std::vector<ILayoutItem*> m_items;
    IApplicationViewLayout* m_view = nullptr;
};
