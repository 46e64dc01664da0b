// Selects an element of an index array or a member of a collection. The index is either fixed or the value of another
// parameter.
#pragma once

#include <cstdint>
#include <span>

class CParameterBase;
class IVirtualMemory;

constexpr std::int32_t c_noIndex = -1;

struct IndexReference
{
    std::int32_t indexOrParameterId = c_noIndex;
    bool isParameterId = false; // If true, the index is read from the parameter with this id.
};

// Returns the index that `reference` contains, or the value of the parameter that it refers to. Returns c_noIndex if
// `reference` is empty.
std::int32_t ResolveIndexValue(const IVirtualMemory& store, const IndexReference& reference);

// Follows `path` from the parameter `id` through nested arrays and collections. Returns null if `id` is unknown, but
// throws if an element is missing.
CParameterBase* ResolveIndexedParameter(const IVirtualMemory& store, std::uint32_t id,
                                        std::span<const IndexReference> path);
