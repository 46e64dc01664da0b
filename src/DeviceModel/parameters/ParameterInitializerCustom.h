// Fills a store from the parameter table of a device description, and lets the observers see the initial values.
#pragma once

#include "DeviceModel/InitializerBases.h"

#include <functional>

using ParameterTable = std::function<void(IVirtualMemory&, ICommonServices*, IOperations*)>;

class CParameterInitializerCustom final : public CParameterInitializerBase
{
public:
    CParameterInitializerCustom(ParameterTable table, IVirtualMemory& store, ICommonServices* services,
                                IOperations* operations);

    // Never fails: with a table that ends early the device model goes on with the parameters it has.
    void Initialize() override;

private:
    const ParameterTable m_table;
};
