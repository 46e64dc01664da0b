// Lets the frame read and change selected parameters in the data set. No function throws.
#pragma once

#include <cstdint>

class CDTMParameterDocument;

class IExportService
{
public:
    virtual ~IExportService() = default;

    // During initialization, selects a parameter for ExportVariables. Returns false if the parameter is already
    // selected.
    virtual bool AddExportedVariable(std::uint32_t parameter) = 0;

    // Writes the selected parameters into `document`, where the frame can change the values.
    virtual void ExportVariables(const CDTMParameterDocument& document) = 0;

    // Ignores parameters whose `writeAccess` attribute in the document is not true. If a value cannot be set, shows an
    // error to the user.
    virtual void ImportVariables(const CDTMParameterDocument& document) = 0;
};
