// A number that chooses an element of an index array, a parameter of the same store.
#pragma once

#include <cstdint>

class IIndexParameter
{
public:
    virtual ~IIndexParameter() = default;

    virtual void SetIndexArrayId(std::uint32_t id) = 0;
    virtual std::uint32_t GetIndexArrayId() const = 0;
};
