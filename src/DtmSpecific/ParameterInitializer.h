// Creates the parameters of the multiplexer in a store. The store already contains the parameters that every HART
// device has.
#pragma once

#include "DeviceModel/InitializerBases.h"
#include "DeviceModel/parameters/ParameterFactory.h"

namespace MuxTables {
struct Parameter;
}

class CParameterInitializer final : public CParameterInitializerBase
{
public:
    using CParameterInitializerBase::CParameterInitializerBase;

    void Initialize() override; // Does not throw. Errors are logged.

    // If a parameter cannot be created, logs an error that names the row, and continues with the next row.
    void Create(std::span<const MuxTables::Parameter> rows);

private:
    void Create(const MuxTables::Parameter& row); // Throws a CBaseException that names the row.
    void CreateValue(const MuxTables::Parameter& row);
    void CreateCollections();

    CParameterFactory m_factory{m_store, m_services};
};
