#include "platform/ComServer.h"

// This library contains no classes, but it must exist: DTMs register it together with TroskSatellite_01, and fail to
// start if it is missing.
std::span<const ComClass> ComClasses() { return {}; }
