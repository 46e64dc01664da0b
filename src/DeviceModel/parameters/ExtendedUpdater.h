// The base class of updaters with two steps, which Execute() runs one after the other. Nothing calls Execute() yet.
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
