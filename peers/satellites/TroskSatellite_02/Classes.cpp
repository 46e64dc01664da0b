#include "platform/ComServer.h"

// This library is empty. It exists because DTMs register it together with TroskSatellite_01.
std::span<const ComClass> ComClasses() { return {}; }
