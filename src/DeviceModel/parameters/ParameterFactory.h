// Creates parameters and adds them to a store, which then owns them.
//
// The values are stored in the order in which the parameters are created. This order also defines the format of saved
// data sets, so do not change it.
#pragma once

#include "DeviceModel/parameters/TimeParameter.h"

class CBitEnumParameter;
class CBool8Parameter;
class CDateParameter;
class CEnumParameter;
class CHARTIndexArray;
class CNumericParameter;
class CStandardCollectionParameter;
class CStringParameter;
class ICommonServices;

class CParameterFactory
{
public:
    // If `services` is not null, the factory also registers the names of the parameters in the name lookup. All stores
    // contain the same names, so only one of their factories needs `services`.
    CParameterFactory(IVirtualMemory& store, ICommonServices* services) : m_store(store), m_services(services) {}

    // Return null if the function does not support `type`.
    CNumericParameter* CreateNumericParameter(std::uint32_t id, const Text& name, ValueType type);
    CNumericParameter* CreateIndexParameter(std::uint32_t id, const Text& name, ValueType type);
    CEnumParameter* CreateEnumParameter(std::uint32_t id, const Text& name, ValueType type);
    CBitEnumParameter* CreateBitEnumParameter(std::uint32_t id, const Text& name, ValueType type);
    CStringParameter* CreateStringParameter(std::uint32_t id, const Text& name, ValueType type, std::uint32_t length);

    CDateParameter* CreateDateParameter(std::uint32_t id, const Text& name);
    CTimeParameter* CreateTimeParameter(std::uint32_t id, const Text& name, TimeDisplay display);
    CBool8Parameter* CreateBoolParameter(std::uint32_t id, const Text& name);
    CStandardCollectionParameter* CreateCollection(std::uint32_t id, const Text& name);
    CHARTIndexArray* CreateIndexArray(std::uint32_t id, const Text& name);

private:
    template <typename Parameter>
    Parameter* Add(std::unique_ptr<Parameter> parameter);

    IVirtualMemory& m_store;
    ICommonServices* const m_services;
};
