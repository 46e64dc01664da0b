// Creates the parameters of the multiplexer in a store, behind those that every HART device has.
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

    void Initialize() override; // Never fails. The first error ends the table, and the log tells of it.

private:
    void Create(const MuxTables::Parameter& row);
    void CreateValue(const MuxTables::Parameter& row);
    void CreateCollections();

    CParameterFactory m_factory{m_store, m_services};
};
