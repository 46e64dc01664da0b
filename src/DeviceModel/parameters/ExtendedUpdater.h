// An updater with an additional task: Execute() runs two steps, which the derived class implements.
#pragma once

#include "DeviceModel/parameters/UpdaterBase.h"

class CExtendedUpdater : public CUpdaterBase
{
public:
    using CUpdaterBase::CUpdaterBase;

    void Execute()
    {
        ExecuteFirstStep();
        ExecuteSecondStep();
    }

private:
    virtual void ExecuteFirstStep() = 0;
    virtual void ExecuteSecondStep() = 0;
};
