// Creates the multiplexer's parameters. Run CStandardHartParameterInitializer first: saved data sets contain the values
// in the order in which the parameters are created, so that order must not change.
#pragma once

#include "DeviceModel/InitializerBases.h"
#include "DeviceModel/parameters/ParameterFactory.h"

namespace MuxTables {
struct ParameterDefinition;
}

class CParameterInitializer final : public CParameterInitializerBase
{
public:
    using CParameterInitializerBase::CParameterInitializerBase;

    void Initialize() override; // Logs all errors, and does not throw.

    // If a row causes an error, logs the error and continues with the next row.
    void Create(std::span<const MuxTables::ParameterDefinition> rows);

private:
    void Create(const MuxTables::ParameterDefinition& row);
    void CreateTypedParameter(const MuxTables::ParameterDefinition& row);
    void CreateDynamicVariables();

    CParameterFactory m_factory{m_store, m_services};
};
