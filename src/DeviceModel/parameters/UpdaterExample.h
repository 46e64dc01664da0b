// Example of an updater. Derived classes must implement Update() and HandleUpdateFailure().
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
