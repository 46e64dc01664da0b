// The ids of the parameter stores. Each store contains a value for every parameter.
#pragma once

#include <cstdint>

enum : std::uint32_t
{
    c_offlineStore = 1, // The values of the data set.
    c_onlineStore = 2,  // The values that have been read from the device.
};
