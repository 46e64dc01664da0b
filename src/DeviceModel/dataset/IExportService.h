// Lets the frame application (which hosts the DTM) read and change selected parameters. The functions never throw.
#pragma once

#include <cstdint>

class CDTMParameterDocument;

class IExportService
{
public:
    virtual ~IExportService() = default;

    // Makes a parameter available to the frame application. Call this only during initialization.
    virtual bool AddExportedVariable(std::uint32_t parameter) = 0;

    virtual void ExportVariables(const CDTMParameterDocument& document) = 0;

    // Imports only the values that are marked as writable in `document`. Shows an error if a value cannot be set.
    virtual void ImportVariables(const CDTMParameterDocument& document) = 0;
};
