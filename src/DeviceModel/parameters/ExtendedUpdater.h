// An updater changes data that depends on a parameter's value. This is the base class of updaters that do so in two
// steps: ExecuteFirstStep() and ExecuteSecondStep().
#pragma once

#include "DeviceModel/parameters/UpdaterBase.h"

class CExtendedUpdater : public CUpdaterBase
{
public:
    using CUpdaterBase::CUpdaterBase;

    // Runs both steps. Derived classes must call Execute() in their Update().
    void Execute()
    {
        ExecuteFirstStep();
        ExecuteSecondStep();
    }

private:
    virtual void ExecuteFirstStep() = 0;
    virtual void ExecuteSecondStep() = 0;
};
