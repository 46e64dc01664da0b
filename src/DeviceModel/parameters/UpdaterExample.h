// Example of an updater. To write your own, derive a class from this one and implement Update and HandleUpdateFailure.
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
