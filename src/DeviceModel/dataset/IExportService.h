// Lets the frame read and change selected parameters in the data set. Never throws.
#pragma once

#include <cstdint>

class CDTMParameterDocument;

class IExportService
{
public:
    virtual ~IExportService() = default;

    // Call this during initialization, for each parameter that ExportVariables should export. Returns false if the
    // parameter was already added.
    virtual bool AddExportedVariable(std::uint32_t parameter) = 0;

    // Writes the selected parameters to `document`, so that the frame can edit them.
    virtual void ExportVariables(const CDTMParameterDocument& document) = 0;

    // Copies the values in `document` to the parameters, except for entries whose `writeAccess` attribute is not true.
    // Shows an error to the user if a value cannot be set.
    virtual void ImportVariables(const CDTMParameterDocument& document) = 0;
};
