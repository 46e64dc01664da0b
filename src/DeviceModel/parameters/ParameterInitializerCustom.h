// Creates the parameters of one device type by calling the `createParameters` function of its DeviceDescription.
#pragma once

#include "DeviceModel/InitializerBases.h"

#include <functional>

using CreateParametersFunction = std::function<void(IVirtualMemory&, ICommonServices*, IOperations*)>;

class CParameterInitializerCustom final : public CParameterInitializerBase
{
public:
    CParameterInitializerCustom(CreateParametersFunction createParameters, IVirtualMemory& store,
                                ICommonServices* services, IOperations* operations);

    // Does not throw. If `createParameters` throws an exception, logs it and keeps the parameters created so far.
    void Initialize() override;

private:
    const CreateParametersFunction m_createParameters;
};
