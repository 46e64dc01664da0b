// An updater that can also run two steps of work at once. See Execute().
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
