// Lets the frame read and change selected parameters in the data set. ExportVariables writes these parameters into the
// DTM's parameter document, where the frame can change their values. ImportVariables then copies the new values to the
// data set. No function throws.
//
// The multiplexer does not export any parameters.
#pragma once

#include <cstdint>

class CDTMParameterDocument;

class IExportService
{
public:
    virtual ~IExportService() = default;

    // Selects a parameter for the export. Call this only during initialization. Returns false if the parameter is
    // already selected.
    virtual bool AddExportedVariable(std::uint32_t parameter) = 0;
    virtual void ExportVariables(const CDTMParameterDocument& document) = 0;

    // Ignores parameters whose `writeAccess` attribute in the document is not true. If a value cannot be set, shows an
    // error to the user.
    virtual void ImportVariables(const CDTMParameterDocument& document) = 0;
};
