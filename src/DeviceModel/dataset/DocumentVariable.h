#pragma once

#include <cstdint>

class CDocumentation;
class IDeviceModelLogger;
class IVirtualMemory;

// Adds the label, value, unit and range of a parameter to a printed document, as the user sees them.
//
// Does nothing if the store does not contain the parameter, or if the parameter is hidden or has no value. Parameters
// in the online store are also skipped if the device has not sent their value yet.
void InsertDocumentVariable(CDocumentation& document, const IVirtualMemory& store, std::uint32_t parameter,
                            IDeviceModelLogger& logger);
