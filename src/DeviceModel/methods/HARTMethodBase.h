// A method that communicates with a HART device. It works on the parameter store that is active at the start of the
// run.
#pragma once

#include "DeviceModel/methods/HARTBuiltInLibrary.h"
#include "DeviceModel/methods/MethodBase.h"

class CHARTMethodBase : public CMethodBase
{
public:
    CHARTMethodBase(CHARTMethodEnvironment& environment, std::uint32_t id, Text name, Text label, Text help,
                    bool usesWorkingCopy)
        : CMethodBase(environment, id, std::move(name), std::move(label), std::move(help), usesWorkingCopy,
                      Store::Active),
          m_library(environment, m_masks)
    {
    }

    Text Run(const Text& argument, std::u16string_view progId, IMethod* caller) override;

protected:
    CHARTBuiltInLibrary& GetLibrary() override { return m_library; }

    CHARTBuiltInMasks m_masks; // Reset to the default masks at the start of each run.

private:
    CHARTBuiltInLibrary m_library;
};
