// How this user interface asks IParameterAccess.
#pragma once

#include <cstdint>

inline constexpr std::int32_t c_onlineMode = 2; // The values of the device.

// Of IParameterAccess::ManageEditSession.
enum class OnlineAction : std::int32_t
{
    Begin = 0, // With the checks that are needed.
    Cancel = 1,
    ReadParameter = 4,
    WriteParameter = 5,
    DropReads = 6,
    AuditTrailEvent = 11,
    PreEditActions = 12, // TRUE: it has begun, and pages will come.
    PostEditAction = 13  // The same.
};
