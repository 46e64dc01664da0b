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
    bool isParameterId = false; // True if the index is the value of a parameter.
};

// Returns the fixed index or the current value of the parameter. Returns c_noIndex if the reference is empty.
std::int32_t ResolveIndexValue(const IVirtualMemory& store, const IndexReference& reference);

// Finds a parameter in nested arrays and collections. Starts at the parameter `id`, and uses each reference in `path`
// to select the next array element or collection member. Stops early at a parameter that is neither an array nor a
// collection.
//
// Returns null if the parameter `id` does not exist. Throws an exception if an element or member does not exist.
CParameterBase* ResolveIndexedParameter(const IVirtualMemory& store, std::uint32_t id,
                                        std::span<const IndexReference> path);
