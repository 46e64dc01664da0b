// The online and offline parameter stores of a device model.
#pragma once

#include "DeviceModel/IDeviceModel.h"
#include "DeviceModel/parameters/Parameters.h"
#include "tests/DeviceModel/TestParameterStore.h"

// Registers both stores under their IDs and leaves the online store active. The stores are
// declared before `parameters`, so they exist before registration and are destroyed after it.
struct Stores
{
    Stores()
    {
        parameters.AddVirtualMemory(online.memory, c_onlineStoreId);
        parameters.AddVirtualMemory(offline.memory, c_offlineStoreId);
        parameters.SelectVirtualMemory(c_onlineStoreId);
    }

    TestParameterStore online{u"OnlineParameters", true};
    TestParameterStore offline{u"OfflineParameters"};
    CParameters parameters;
};
