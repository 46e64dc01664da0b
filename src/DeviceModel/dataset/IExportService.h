// Lets the frame read and change selected parameters in the data set. Never throws.
#pragma once

#include <cstdint>

class CDTMParameterDocument;

class IExportService
{
public:
    virtual ~IExportService() = default;

    // Adds a parameter to those that ExportVariables exports. Call this only during initialization. Returns false if
    // the parameter was already added.
    virtual bool AddExportedVariable(std::uint32_t parameter) = 0;

    // Writes the selected parameters into `document`, where the frame can change the values.
    virtual void ExportVariables(const CDTMParameterDocument& document) = 0;

    // Sets the parameters to the values in `document`, but only those whose `writeAccess` attribute is true. Shows an
    // error to the user if a value cannot be set.
    virtual void ImportVariables(const CDTMParameterDocument& document) = 0;
};
