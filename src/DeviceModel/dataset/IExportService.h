// Lets the frame (the program that hosts the DTM) read and change selected parameters. Never throws.
#pragma once

#include <cstdint>

class CDTMParameterDocument;

class IExportService
{
public:
    virtual ~IExportService() = default;

    // Selects a parameter for export. Call this only during initialization. Returns false for duplicates.
    virtual bool AddExportedVariable(std::uint32_t parameter) = 0;

    // Writes the selected parameters (see AddExportedVariable) to `document`.
    virtual void ExportVariables(const CDTMParameterDocument& document) = 0;

    // Copies values from `document` to the data set if they are marked as writable. Shows errors to the user.
    virtual void ImportVariables(const CDTMParameterDocument& document) = 0;
};
