#include "platform/ComServer.h"

// DTMs register this library together with the first, but it has no class that they create.
std::span<const ComClass> ComClasses() { return {}; }
