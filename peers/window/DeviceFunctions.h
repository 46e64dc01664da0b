// The functions that a DTM currently offers, such as "Online parameters". A frame shows them in the menu of the device.
#pragma once

#include "fdt/IDtm.h"

#include "platform/ComPtr.h"

#include <vector>

struct DeviceFunction
{
    Text label;
    Text functionCall; // The XML document that identifies the function in calls to the DTM.
    Text progId;       // The ProgID of the function's user interface.
    bool isAvailable;  // The DTM allows the function now, and the user interface is registered.
};

std::vector<DeviceFunction> ReadFunctions(const ComPtr<IUnknown>& dtm);
