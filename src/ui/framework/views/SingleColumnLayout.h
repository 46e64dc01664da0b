// A layout manager that places the controls below each other in one column. Consecutive controls are placed side by
// side if their group types are not 0.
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
