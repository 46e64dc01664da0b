// A starting point for new updaters. An updater changes data that depends on the value of a parameter. Derive your
// class from this one, and implement Update() and HandleUpdateFailure().
#pragma once

#include "DeviceModel/parameters/ExtendedUpdater.h"

class CUpdaterExample : public CExtendedUpdater
{
public:
    using CExtendedUpdater::CExtendedUpdater;

private:
    void ExecuteFirstStep() override {}
    void ExecuteSecondStep() override {}
};
