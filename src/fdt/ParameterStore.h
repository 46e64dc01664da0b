// The stores in which a DTM keeps the values of its parameters, by their ids.
#pragma once

#include <cstdint>

enum : std::uint32_t
{
    c_offlineStore = 1, // The data set.
    c_onlineStore = 2,  // What was read from the device.
};
