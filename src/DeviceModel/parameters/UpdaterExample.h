// Where an updater of your own may begin: add what it does with a new value.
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
