// Stacks the controls in one column; those of a group stand side by side.
#pragma once

#include "ui/framework/views/ILayoutManager.h"

#include <vector>

class CSingleColumnLayout final : public ILayoutManager
{
public:
    void AddItem(ILayoutItem* item) override;
    void DoLayout() override;
    void SetLayoutTarget(IApplicationViewLayout* target) override { m_target = target; }

private:
    std::vector<ILayoutItem*> m_items;
    IApplicationViewLayout* m_target = nullptr;
};
