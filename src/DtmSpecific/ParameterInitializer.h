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

    void Initialize() override; // Never fails. The log tells of what is missing.

    // The rows behind one that cannot be made are there all the same; the log names it.
    void Create(std::span<const MuxTables::Parameter> rows);

private:
    void Create(const MuxTables::Parameter& row); // Throws a CBaseException that names the row.
    void CreateValue(const MuxTables::Parameter& row);
    void CreateCollections();

    CParameterFactory m_factory{m_store, m_services};
};
