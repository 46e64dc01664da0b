// A starting point for new updaters. Derive a class from it, and implement Update and HandleUpdateFailure.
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
