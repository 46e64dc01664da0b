// The ids of the two parameter stores. Each store contains a value for every parameter.
#pragma once

#include <cstdint>

enum : std::uint32_t
{
    c_offlineStoreId = 1, // The values in the data set.
    c_onlineStoreId = 2,  // The values that were read from the device.
};
