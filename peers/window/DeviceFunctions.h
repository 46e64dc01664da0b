// What a DTM offers now, as a frame shows it in the menu of a device.
#pragma once

#include "fdt/IDtm.h"

#include "platform/ComPtr.h"

#include <vector>

struct DeviceFunction
{
    Text label;
    Text functionCall; // The document by which the DTM knows it.
    Text progId;       // Of its user interface.
    bool isAvailable;  // It may run now, and a library has its user interface.
};

std::vector<DeviceFunction> ReadFunctions(const ComPtr<IUnknown>& dtm);
