// Creates the multiplexer's parameters. Run CStandardHartParameterInitializer first, because saved data sets contain
// the values in the order in which the parameters were created.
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

    // Creates one parameter for each row of a parameter table. If a row causes an error, logs the error and continues.
    void Create(std::span<const MuxTables::ParameterDefinition> rows);

private:
    // If the parameter cannot be created, throws a CBaseException that contains the name of the parameter.
    void Create(const MuxTables::ParameterDefinition& row);

    void CreateTypedParameter(const MuxTables::ParameterDefinition& row);
    void CreateDynamicVariables();

    CParameterFactory m_factory{m_store, m_services};
};
