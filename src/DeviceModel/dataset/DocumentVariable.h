#pragma once

#include <cstdint>

class CDocumentation;
class IDeviceModelLogger;
class IVirtualMemory;

// Adds the label, value, unit and range of a parameter to a printed document, as the user sees them.
//
// Skips parameters that do not exist in the store, are hidden, or have no value. In the online store, also skips
// parameters that the device has not sent yet.
void InsertDocumentVariable(CDocumentation& document, const IVirtualMemory& store, std::uint32_t parameter,
                            IDeviceModelLogger& logger);
