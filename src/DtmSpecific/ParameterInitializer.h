// Creates the parameters in the multiplexer's parameter table. Run this after CStandardHartParameterInitializer, which
// creates the standard HART parameters.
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

    void Initialize() override; // Does not throw. Errors are logged.

    // Creates one parameter per row. If a row fails, logs an error with the parameter's name and continues with the
    // next row.
    void Create(std::span<const MuxTables::ParameterDefinition> rows);

private:
    // Throws CBaseException with the parameter's name if the parameter cannot be created.
    void Create(const MuxTables::ParameterDefinition& row);

    void CreateTypedParameter(const MuxTables::ParameterDefinition& row);
    void CreateDynamicVariables();

    CParameterFactory m_factory{m_store, m_services};
};
