// Creates the parameters of a particular device type by calling a function from its device description. Then notifies
// the observers of the initial values.
#pragma once

#include "DeviceModel/InitializerBases.h"

#include <functional>

using CreateParametersFunction = std::function<void(IVirtualMemory&, ICommonServices*, IOperations*)>;

class CParameterInitializerCustom final : public CParameterInitializerBase
{
public:
    CParameterInitializerCustom(CreateParametersFunction createParameters, IVirtualMemory& store,
                                ICommonServices* services, IOperations* operations);

    // Does not throw. If `createParameters` throws, logs the exception and keeps the parameters that have already been
    // created.
    void Initialize() override;

private:
    const CreateParametersFunction m_createParameters;
};
