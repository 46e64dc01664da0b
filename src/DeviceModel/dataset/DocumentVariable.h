// Adds a parameter to a printed document, as the user sees it. What the store lacks, has no value or is hidden is left
// out, and what the device has never sent to the online store.
#pragma once

#include <cstdint>

class CDocumentation;
class IDeviceModelLogger;
class IVirtualMemory;

void InsertDocumentVariable(CDocumentation& document, const IVirtualMemory& store, std::uint32_t parameter,
                            IDeviceModelLogger& logger);
