// Exports selected parameters of the data set to the frame, and imports values that the frame has changed. Never
// throws.
#pragma once

#include <cstdint>

class CDTMParameterDocument;

class IExportService
{
public:
    virtual ~IExportService() = default;

    // Makes a parameter available to ExportVariables. Call this only during initialization. Returns false if the
    // parameter has already been added.
    virtual bool AddExportedVariable(std::uint32_t parameter) = 0;

    // Adds the exported parameters (see AddExportedVariable) to `document`, so that the frame can read them.
    virtual void ExportVariables(const CDTMParameterDocument& document) = 0;

    // Copies values from `document` to the parameters, but skips parameters that `document` does not mark as writable.
    // Shows an error to the user if a value cannot be set.
    virtual void ImportVariables(const CDTMParameterDocument& document) = 0;
};
