// Placeholder for menus that depend on parameter values. There are none yet, so Update() does nothing.
#pragma once

#include "DeviceModel/parameters/UpdaterBase.h"

class IMenuBuilder;

class CMenuUpdater final : public CUpdaterBase
{
public:
    CMenuUpdater(IVirtualMemory* store, std::uint32_t context, IMenuBuilder& menus)
        : CUpdaterBase(store, context),
          m_menuBuilder(menus)
    {
    }

    IMenuBuilder& GetMenuBuilder() const { return m_menuBuilder; }

    bool Update(CPrimitiveParameter&, Text&) override { return true; }
    bool HandleUpdateFailure(CPrimitiveParameter&) override { return true; }

private:
    IMenuBuilder& m_menuBuilder;
};
