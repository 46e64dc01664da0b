// The DTM functions that the frame shows in a device's menu, such as "Online parameters".
#pragma once

#include "fdt/IDtm.h"

#include "platform/ComPtr.h"

#include <vector>

struct DeviceFunction
{
    Text label;
    Text functionCallDocument; // The XML document that identifies the function in calls to the DTM.
    Text progId;               // The ProgID of the function's user interface.
    bool isAvailable;          // True if the DTM currently enables the function and its user interface is registered.
};

std::vector<DeviceFunction> ReadFunctions(const ComPtr<IUnknown>& dtm);
