// Lets the frame read and change those parameters of the data set that the DTM makes available. Never throws.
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

    // Writes the selected parameters to `document`, so that the frame can edit them.
    virtual void ExportVariables(const CDTMParameterDocument& document) = 0;

    // Copies the values in `document` to the parameters, if their `writeAccess` attribute is true. Shows an error to
    // the user if a value cannot be set.
    virtual void ImportVariables(const CDTMParameterDocument& document) = 0;
};
