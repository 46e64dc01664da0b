#include "platform/ComServer.h"

// This library contains no classes, but must exist: DTMs register it during startup, and fail if it is missing.
std::span<const ComClass> ComClasses() { return {}; }
