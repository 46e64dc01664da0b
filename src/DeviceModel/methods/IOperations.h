// The methods of the device.
#pragma once

#include <cstdint>
#include <string_view>

class IOperations
{
public:
    virtual ~IOperations() = default;

    // Runs a method, with its pages in the user interface of that ProgID.
    virtual bool ExecuteMethod(std::uint32_t method, std::u16string_view progId) = 0;
};
