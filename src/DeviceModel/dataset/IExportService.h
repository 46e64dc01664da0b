// Shows parameters of the data set to the frame, as exported variables in the DTM's parameter document, and takes back
// what the frame has changed there. Nothing throws. The multiplexer exports none.
#pragma once

#include <cstdint>

class CDTMParameterDocument;

class IExportService
{
public:
    virtual ~IExportService() = default;

    virtual bool AddExportedVariable(std::uint32_t parameter) = 0; // At the start. False if it is exported already.
    virtual void ExportVariables(const CDTMParameterDocument& document) = 0;

    // Only variables that the frame has marked as writable. It hears of what cannot be set.
    virtual void ImportVariables(const CDTMParameterDocument& document) = 0;
};
