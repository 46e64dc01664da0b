// Lets the frame (the program that hosts the DTM) read and change selected parameters. Never throws.
#pragma once

#include <cstdint>

class CDTMParameterDocument;

class IExportService
{
public:
    virtual ~IExportService() = default;

    // Adds a parameter to the list of exported parameters. Call this only during initialization. Returns false if the
    // parameter is already in the list.
    virtual bool AddExportedVariable(std::uint32_t parameter) = 0;

    // Writes all exported parameters (see AddExportedVariable) to `document`.
    virtual void ExportVariables(const CDTMParameterDocument& document) = 0;

    // Copies the values that `document` marks as writable to the data set. Shows errors to the user.
    virtual void ImportVariables(const CDTMParameterDocument& document) = 0;
};
