// Creates the parameters of a store, by their types. The store owns them.
//
// The order of creation is the order of the values in the store's buffer, and so the layout of every saved data set.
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
    // With services the names are registered, too. They are the same in all stores, so once is enough.
    CParameterFactory(IVirtualMemory& store, ICommonServices* services) : m_store(store), m_services(services) {}

    // Null for a type of another kind: then nothing has happened.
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
