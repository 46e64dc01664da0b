// An index that selects an element of an index array (CHARTIndexArray) or a member of a collection
// (CStandardCollectionParameter). The index is either fixed or the value of another parameter.
#pragma once

#include <cstdint>
#include <span>

class CParameterBase;
class IVirtualMemory;

constexpr std::int32_t c_noIndex = -1; // The value of an empty IndexReference.

struct IndexReference
{
    std::int32_t indexOrParameterId = c_noIndex;
    bool isParameterId = false; // If true, `value` is the id of the parameter that contains the index.
};

// Returns the fixed index or the current value of the parameter. Returns c_noIndex if the reference is empty.
std::int32_t ResolveIndexValue(const IVirtualMemory& store, const IndexReference& reference);

// Starts at the parameter `id` and follows `path`. Each reference in the path selects an element of an index array or a
// member of a collection. Returns the parameter at the end of the path, or the first parameter that is neither an array
// nor a collection.
//
// Returns null if the parameter `id` does not exist. Throws an exception if an array has no such element or a
// collection has no such member.
CParameterBase* ResolveIndexedParameter(const IVirtualMemory& store, std::uint32_t id,
                                        std::span<const IndexReference> path);
