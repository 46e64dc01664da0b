#pragma once

#include <cstdint>

class CDocumentation;
class IDeviceModelLogger;
class IVirtualMemory;

// Adds the label, value, unit and range of a parameter to a printed document. Skips parameters that are hidden or have
// no value yet.
void InsertDocumentVariable(CDocumentation& document, const IVirtualMemory& store, std::uint32_t parameter,
                            IDeviceModelLogger& logger);
