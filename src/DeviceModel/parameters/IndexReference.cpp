/*
 * Turns index references into numbers, and follows a path of them through nested arrays and
 * collections. An index can come from a parameter's current value, so the same path can lead to a
 * different parameter after that value changes.
 */
#include "DeviceModel/parameters/IndexReference.h"

#include "DeviceModel/parameters/HARTIndexArray.h"
#include "DeviceModel/parameters/NumberFormat.h"
#include "DeviceModel/parameters/PrimitiveParameter.h"
#include "DeviceModel/parameters/StandardCollectionParameter.h"

#include <utility>

std::int32_t ResolveIndexValue(const IVirtualMemory& store, const IndexReference& reference)
{
    // The second test keeps an empty reference from being looked up as parameter id -1.
    if (!reference.isParameterId || reference.indexOrParameterId == c_noIndex) return reference.indexOrParameterId;
    CPrimitiveParameter& parameter =
        store.GetPrimitiveParameter(static_cast<std::uint32_t>(reference.indexOrParameterId));
    // Fractions are cut off, so 2.9 selects index 2. A value such as 5e9 survives this step but
    // fails the 32-bit check below.
    const std::int64_t index = TruncateToInteger(parameter.GetValueWrapper().GetDouble());
    // If the number does not fit into 32 bits, return an index that never exists.
    return std::in_range<std::int32_t>(index) ? static_cast<std::int32_t>(index)
                                              : std::numeric_limits<std::int32_t>::min();
}

CParameterBase* ResolveIndexedParameter(const IVirtualMemory& store, std::uint32_t id,
                                        std::span<const IndexReference> path)
{
    CParameterBase* parameter = store.GetParameter(id);
    for (const IndexReference& reference : path) {
        // Null comes from an unknown id or from a member that is not in the store.
        if (!parameter) break;
        // Each level uses up one reference. At a parameter that is neither an array nor a
        // collection, the walk ends and returns that parameter. An empty path returns the
        // parameter with the given id.
        if (const auto* array = dynamic_cast<CHARTIndexArray*>(parameter))
            parameter = array->GetParameterAtIndex(static_cast<std::uint32_t>(ResolveIndexValue(store, reference)));
        else if (const auto* collection = dynamic_cast<CStandardCollectionParameter*>(parameter))
            parameter = collection->GetMember(static_cast<std::uint32_t>(ResolveIndexValue(store, reference)));
        else
            break;
    }
    return parameter;
}
