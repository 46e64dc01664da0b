// Creates the parameters that are listed in the multiplexer's parameter table. The parameters that every HART device
// has must already be in the store.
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

    // Creates one parameter for each row. If this fails, logs an error with the parameter's name, and continues with
    // the next row.
    void Create(std::span<const MuxTables::ParameterDefinition> rows);

private:
    void Create(
        const MuxTables::ParameterDefinition& row); // Throws CBaseException. The error contains the parameter's name.
    void CreateTypedParameter(const MuxTables::ParameterDefinition& row);
    void CreateDynamicVariables();

    CParameterFactory m_factory{m_store, m_services};
};
