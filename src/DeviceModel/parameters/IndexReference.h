// References to a member of a collection or to an element of an index array.
#pragma once

#include <cstdint>
#include <span>

class CParameterBase;
class IVirtualMemory;

constexpr std::int32_t c_noIndex = -1; // The reference is empty.

struct IndexReference
{
    std::int32_t value = c_noIndex;
    bool isParameter = false; // If true, `value` is the id of a parameter that contains the index.
};

// Returns the index, or c_noIndex if the reference is empty.
std::int32_t ResolveIndexValue(const IVirtualMemory& store, const IndexReference& reference);

// Follows `path` from the parameter `id`. Each reference in the path selects an element of an index array or a member
// of a collection. Returns the parameter at the end of the path, or the first parameter that is neither an array nor a
// collection. Returns null if the parameter `id` does not exist. If an element or a member does not exist, see
// CHARTIndexArray::GetParameterAtIndex and CStandardCollectionParameter::GetMember.
CParameterBase* ResolveIndexedParameter(const IVirtualMemory& store, std::uint32_t id,
                                        std::span<const IndexReference> path);
