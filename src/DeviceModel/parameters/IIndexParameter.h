// A parameter whose value is an index into an index array (CHARTIndexArray) in the same store.
#pragma once

#include <cstdint>

class IIndexParameter
{
public:
    virtual ~IIndexParameter() = default;

    virtual void SetIndexArrayId(std::uint32_t id) = 0;
    virtual std::uint32_t GetIndexArrayId() const = 0;
};
