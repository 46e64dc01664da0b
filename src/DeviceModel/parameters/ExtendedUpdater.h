// The base class of updaters that can also perform a task in two steps, which the derived class defines. Not used yet.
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
