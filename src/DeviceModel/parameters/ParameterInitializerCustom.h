// Creates the parameters from the parameter table of a device description, and notifies the observers of the initial
// values.
#pragma once

#include "DeviceModel/InitializerBases.h"

#include <functional>

using ParameterTable = std::function<void(IVirtualMemory&, ICommonServices*, IOperations*)>;

class CParameterInitializerCustom final : public CParameterInitializerBase
{
public:
    CParameterInitializerCustom(ParameterTable table, IVirtualMemory& store, ICommonServices* services,
                                IOperations* operations);

    // Does not throw. If the table throws an exception, logs the exception. The store then keeps the parameters that
    // have already been created.
    void Initialize() override;

private:
    const ParameterTable m_table;
};
