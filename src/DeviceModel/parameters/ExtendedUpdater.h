// An updater with an additional function, Execute(), which runs two steps that the derived class defines. Not used yet.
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
