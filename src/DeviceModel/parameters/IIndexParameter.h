// A parameter whose value selects an element of an array (CHARTIndexArray) in the same store.
#pragma once

#include <cstdint>

class IIndexParameter
{
public:
    virtual ~IIndexParameter() = default;

    virtual void SetIndexArrayId(std::uint32_t id) = 0;
    virtual std::uint32_t GetIndexArrayId() const = 0;
};
