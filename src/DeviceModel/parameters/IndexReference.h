// How a value chooses a member of a collection or an element of an index array.
#pragma once

#include <cstdint>
#include <span>

class CParameterBase;
class IVirtualMemory;

constexpr std::int32_t c_noIndex = -1; // Chooses nothing.

struct IndexReference
{
    std::int32_t value = c_noIndex;
    bool isParameter = false; // The value is the id of the parameter that holds the index.
};

std::int32_t ResolveIndexValue(const IVirtualMemory& store, const IndexReference& reference);

// Follows the references, one a step, until it meets a parameter with a value or the path ends. Null for an unknown id.
CParameterBase* ResolveIndexedParameter(const IVirtualMemory& store, std::uint32_t id,
                                        std::span<const IndexReference> path);
