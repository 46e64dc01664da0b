#include "platform/ComServer.h"

// This library contains no classes, but must exist: DTMs register it together with TroskSatellite_01, and fail if it is
// missing.
std::span<const ComClass> ComClasses() { return {}; }
