// The base class of device methods that send HART commands.
#pragma once

#include "DeviceModel/methods/HARTBuiltInLibrary.h"
#include "DeviceModel/methods/MethodBase.h"

class CHARTMethodBase : public CMethodBase
{
public:
    CHARTMethodBase(CHARTMethodEnvironment& environment, std::uint32_t id, Text name, Text labelKey, Text helpKey,
                    bool worksOnStoreCopy)
        : CMethodBase(environment, id, std::move(name), std::move(labelKey), std::move(helpKey), worksOnStoreCopy,
                      StoreChoice::Active),
          m_builtIns(environment, m_masks)
    {
    }

    Text Run(const Text& argument, std::u16string_view progId, IMethod* caller) override;

protected:
    CHARTBuiltInLibrary& GetBuiltInFunctions() override { return m_builtIns; }

    CHARTBuiltInMasks m_masks; // Reset to their defaults at the start of each run.

private:
    CHARTBuiltInLibrary m_builtIns;
};
