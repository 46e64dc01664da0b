// Selects an array element or a collection member, by a fixed index or by the value of a parameter.
#pragma once

#include <cstdint>
#include <span>

class CParameterBase;
class IVirtualMemory;

constexpr std::int32_t c_noIndex = -1;

struct IndexReference
{
    std::int32_t indexOrParameterId = c_noIndex;
    bool isParameterId = false; // If true, indexOrParameterId is the id of a parameter that contains the index.
};

// Returns c_noIndex if `reference` is empty.
std::int32_t ResolveIndexValue(const IVirtualMemory& store, const IndexReference& reference);

// Finds a parameter in nested arrays and collections. `path` contains an index for each level. Returns null if `id` is
// unknown, but throws if an index is invalid.
CParameterBase* ResolveIndexedParameter(const IVirtualMemory& store, std::uint32_t id,
                                        std::span<const IndexReference> path);
