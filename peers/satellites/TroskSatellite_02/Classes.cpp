#include "platform/ComServer.h"

// This library has no classes. DTMs register it together with TroskSatellite_01, but create no objects from it.
std::span<const ComClass> ComClasses() { return {}; }
