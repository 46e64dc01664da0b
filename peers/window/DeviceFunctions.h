// The functions that a DTM currently offers. A frame shows them in the menu of the device.
#pragma once

#include "fdt/IDtm.h"

#include "platform/ComPtr.h"

#include <vector>

struct DeviceFunction
{
    Text label;
    Text functionCall; // The document that identifies the function to the DTM.
    Text progId;       // The class of its user interface.
    bool isAvailable;  // The DTM allows it now, and the class is registered.
};

std::vector<DeviceFunction> ReadFunctions(const ComPtr<IUnknown>& dtm);
