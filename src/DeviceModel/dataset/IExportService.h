// Lets the frame application (the program that hosts the DTM) read and change selected parameters. Never throws.
#pragma once

#include <cstdint>

class CDTMParameterDocument;

class IExportService
{
public:
    virtual ~IExportService() = default;

    // Adds a parameter to the list of exported parameters. Returns false if the parameter is already in the list. Call
    // this only during initialization.
    virtual bool AddExportedVariable(std::uint32_t parameter) = 0;

    // Writes the values of all exported parameters (see AddExportedVariable) to `document`.
    virtual void ExportVariables(const CDTMParameterDocument& document) = 0;

    // Updates the data set with the values that are marked as writable in `document`. Shows an error to the user if a
    // value cannot be set.
    virtual void ImportVariables(const CDTMParameterDocument& document) = 0;
};
