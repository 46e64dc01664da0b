#include "platform/ComServer.h"

// DTMs register this library together with TroskSatellite_01, but create no objects from it. So it has no classes.
std::span<const ComClass> ComClasses() { return {}; }
