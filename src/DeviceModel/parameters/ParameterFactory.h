// Creates parameters in a store. Always create them in the same order, because saved data sets depend on it.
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
    // The factory registers the name of each new parameter with `services`. Pass null for a second store with the same
    // parameters, because their names are already registered.
    CParameterFactory(IVirtualMemory& store, ICommonServices* services) : m_store(store), m_services(services) {}

    // The store owns the new parameter. Returns null if `type` is not supported.
    CNumericParameter* CreateNumericParameter(std::uint32_t id, const Text& name, ValueType type);
    CNumericParameter* CreateIndexParameter(std::uint32_t id, const Text& name, ValueType type);
    CEnumParameter* CreateEnumParameter(std::uint32_t id, const Text& name, ValueType type);
    CBitEnumParameter* CreateBitEnumParameter(std::uint32_t id, const Text& name, ValueType type);
    CStringParameter* CreateStringParameter(std::uint32_t id, const Text& name, ValueType type, std::uint32_t length);

    CDateParameter* CreateDateParameter(std::uint32_t id, const Text& name);
    CTimeParameter* CreateTimeParameter(std::uint32_t id, const Text& name, TimeFormat format);
    CBool8Parameter* CreateBoolParameter(std::uint32_t id, const Text& name);
    CStandardCollectionParameter* CreateCollection(std::uint32_t id, const Text& name);
    CHARTIndexArray* CreateIndexArray(std::uint32_t id, const Text& name);

private:
    template <typename Parameter>
    Parameter* AddToStore(std::unique_ptr<Parameter> parameter);

    IVirtualMemory& m_store;
    ICommonServices* const m_services;
};
