// Shares parameters in the data set with the frame. The parameters are exported as variables in the DTM's parameter
// document. If the frame changes their values in this document, the new values are imported. No function throws. The
// multiplexer does not export any parameters.
#pragma once

#include <cstdint>

class CDTMParameterDocument;

class IExportService
{
public:
    virtual ~IExportService() = default;

    // Must be called during the initialization. Returns false if the parameter is already exported.
    virtual bool AddExportedVariable(std::uint32_t parameter) = 0;
    virtual void ExportVariables(const CDTMParameterDocument& document) = 0;

    // Imports only variables that the frame has marked as writable. Errors are reported to the user.
    virtual void ImportVariables(const CDTMParameterDocument& document) = 0;
};
