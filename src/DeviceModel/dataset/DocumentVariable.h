// Adds the label and the value of a parameter to a printed document, as the user sees them. Does nothing if the store
// does not contain the parameter, if the parameter is hidden or has no value, or if the online store has not received
// the value from the device yet.
#pragma once

#include <cstdint>

class CDocumentation;
class IDeviceModelLogger;
class IVirtualMemory;

void InsertDocumentVariable(CDocumentation& document, const IVirtualMemory& store, std::uint32_t parameter,
                            IDeviceModelLogger& logger);
