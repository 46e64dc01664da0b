// The online and offline parameter stores of a device model.
#pragma once

#include "DeviceModel/IDeviceModel.h"
#include "DeviceModel/parameters/Parameters.h"
#include "tests/DeviceModel/Store.h"

struct Stores
{
    Stores()
    {
        registry.AddVirtualMemory(online.memory, c_onlineStoreId);
        registry.AddVirtualMemory(offline.memory, c_offlineStoreId);
        registry.SelectVirtualMemory(c_onlineStoreId); // The default in the real device model.
    }

    Store online{u"OnlineParameters", true};
    Store offline{u"OfflineParameters"};
    CParameters registry;
};
