/*
 * Creates parameter objects by value type and hands them to the store. For numbers, indexes and
 * enumerations, Create() looks up the type in a table of creators; strings use NewString(),
 * because they also need a length. Every Create...() method then passes the object through
 * AddToStore(), which transfers ownership, registers the name and returns a plain pointer for the
 * caller. Formats and default values are set after that step. An unsupported type travels through
 * this path as null, and nothing is added or registered.
 */
#include "DeviceModel/parameters/ParameterFactory.h"

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/INameLookup.h"
#include "DeviceModel/parameters/Bool8Parameter.h"
#include "DeviceModel/parameters/DateParameter.h"
#include "DeviceModel/parameters/EnumParameters.h"
#include "DeviceModel/parameters/HARTIndexArray.h"
#include "DeviceModel/parameters/IndexParameters.h"
#include "DeviceModel/parameters/StandardCollectionParameter.h"
#include "DeviceModel/parameters/StringAsciiParameter.h"
#include "DeviceModel/parameters/StringBitStringParameter.h"
#include "DeviceModel/parameters/StringPackedAsciiParameter.h"

#include <algorithm>

namespace {
// Connects a value type with the function that creates its parameter. All entries of a table share
// one Base, so that the caller gets a common pointer type.
template <typename Base>
struct Creator
{
    ValueType type;
    std::unique_ptr<Base> (*create)(const Text& name, IVirtualMemory& store, std::uint32_t id);
};

// Gives the constructors of different parameter classes one function signature, so that their
// addresses fit into Creator::create. The result converts from Parameter to Base.
template <typename Base, typename Parameter>
std::unique_ptr<Base> New(const Text& name, IVirtualMemory& store, std::uint32_t id)
{
    return std::make_unique<Parameter>(name, store, id);
}

// To support another type, add an entry here. The position does not matter, because Create()
// searches by type, but only the first entry for a type is used.
constexpr Creator<CNumericParameter> c_numberCreators[] = {
    {ValueType::EUInt8, New<CNumericParameter, CUInt8Parameter>},
    {ValueType::EUInt16, New<CNumericParameter, CUInt16Parameter>},
    {ValueType::EUInt24, New<CNumericParameter, CUInt24Parameter>},
    {ValueType::EUInt32, New<CNumericParameter, CUInt32Parameter>},
    {ValueType::EInt8, New<CNumericParameter, CInt8Parameter>},
    {ValueType::EInt16, New<CNumericParameter, CInt16Parameter>},
    {ValueType::EInt24, New<CNumericParameter, CInt24Parameter>},
    {ValueType::EInt32, New<CNumericParameter, CInt32Parameter>},
    {ValueType::EFloat, New<CNumericParameter, CFloatParameter>},
    {ValueType::EDouble, New<CNumericParameter, CDoubleParameter>},
};

// Separate from the number table, so CreateNumericParameter() returns null for index types, and
// CreateIndexParameter() returns null for number types.
constexpr Creator<CNumericParameter> c_indexCreators[] = {
    {ValueType::EIndex8, New<CNumericParameter, CIndex8Parameter>},
    {ValueType::EIndex16, New<CNumericParameter, CIndex16Parameter>},
    {ValueType::EIndex24, New<CNumericParameter, CIndex24Parameter>},
    {ValueType::EIndex32, New<CNumericParameter, CIndex32Parameter>},
};

constexpr Creator<CEnumParameter> c_enumerationCreators[] = {
    {ValueType::EEnum8, New<CEnumParameter, CEnum8Parameter>},
    {ValueType::EEnum16, New<CEnumParameter, CEnum16Parameter>},
    {ValueType::EEnum24, New<CEnumParameter, CEnum24Parameter>},
    {ValueType::EEnum32, New<CEnumParameter, CEnum32Parameter>},
};

constexpr Creator<CBitEnumParameter> c_bitEnumerationCreators[] = {
    {ValueType::EBitEnum8, New<CBitEnumParameter, CBitEnum8Parameter>},
    {ValueType::EBitEnum16, New<CBitEnumParameter, CBitEnum16Parameter>},
    {ValueType::EBitEnum24, New<CBitEnumParameter, CBitEnum24Parameter>},
    {ValueType::EBitEnum32, New<CBitEnumParameter, CBitEnum32Parameter>},
};

std::unique_ptr<CStringParameter> NewString(const Text& name, IVirtualMemory& store, ValueType type,
                                            std::uint32_t length, std::uint32_t id)
{
    if (type == ValueType::EPackedAscii) return std::make_unique<CStringPackedAsciiParameter>(name, store, length, id);
    if (type == ValueType::EAscii) return std::make_unique<CStringAsciiParameter>(name, store, length, id);
    if (type == ValueType::EBitString) return std::make_unique<CStringBitStringParameter>(name, store, length, id);
    // Other types reach AddToStore() as null, so CreateStringParameter() returns null for them.
    return nullptr;
}

// `c_count` is deduced from the table, so a table can grow without changes here. Returns null if
// the table has no entry for `type`.
template <typename Base, std::size_t c_count>
std::unique_ptr<Base> Create(const Creator<Base> (&creators)[c_count], ValueType type, const Text& name,
                             IVirtualMemory& store, std::uint32_t id)
{
    const auto creator = std::ranges::find(creators, type, &Creator<Base>::type);
    return creator == std::end(creators) ? nullptr : creator->create(name, store, id);
}
} // namespace

// Takes ownership of `parameter` and passes it on to the store. The returned pointer does not own
// the object. As the template is defined in this source file, it can only be used here.
template <typename Parameter>
Parameter* CParameterFactory::AddToStore(std::unique_ptr<Parameter> parameter)
{
    // Lets callers pass the result of Create() or NewString() without checking it first.
    if (!parameter) return nullptr;
    // Keep this pointer before the move. `parameter` gives up the object in the call below, so the
    // ID and the name are read through `added`.
    Parameter* const added = parameter.get();
    m_store.AddParameter(std::move(parameter), added->GetID());

    // Numbers and indexes without a name are stored, but not registered. Parameters of other
    // classes are registered even if their name is empty. The class test uses the static type
    // Parameter, not the type of the object.
    const bool hasNoName = std::derived_from<Parameter, CNumericParameter> && added->GetName().empty();
    if (m_services && !hasNoName) m_services->GetNameLookup().RegisterName(added->GetID(), added->GetName());
    return added;
}

CNumericParameter* CParameterFactory::CreateNumericParameter(std::uint32_t id, const Text& name, ValueType type)
{
    CNumericParameter* const parameter = AddToStore(Create(c_numberCreators, type, name, m_store, id));
    // Gives integers a decimal format that matches their sign. Real numbers match neither family,
    // so no format is set here for EFloat and EDouble.
    if (parameter && GetValueFamily(type) == ValueFamily::Unsigned) parameter->SetFormat(u"%u");
    if (parameter && GetValueFamily(type) == ValueFamily::Signed) parameter->SetFormat(u"%d");
    return parameter;
}

CNumericParameter* CParameterFactory::CreateIndexParameter(std::uint32_t id, const Text& name, ValueType type)
{
    // Sets no format, unlike CreateNumericParameter(), although both return a CNumericParameter.
    return AddToStore(Create(c_indexCreators, type, name, m_store, id));
}

CEnumParameter* CParameterFactory::CreateEnumParameter(std::uint32_t id, const Text& name, ValueType type)
{
    return AddToStore(Create(c_enumerationCreators, type, name, m_store, id));
}

CBitEnumParameter* CParameterFactory::CreateBitEnumParameter(std::uint32_t id, const Text& name, ValueType type)
{
    return AddToStore(Create(c_bitEnumerationCreators, type, name, m_store, id));
}

CStringParameter* CParameterFactory::CreateStringParameter(std::uint32_t id, const Text& name, ValueType type,
                                                           std::uint32_t length)
{
    CStringParameter* const parameter = AddToStore(NewString(name, m_store, type, length, id));
    // Runs after AddToStore(), when the store already owns the parameter. The check is needed
    // because `type` may be unsupported.
    if (parameter) parameter->SetToDefaultValue();
    return parameter;
}

CDateParameter* CParameterFactory::CreateDateParameter(std::uint32_t id, const Text& name)
{
    CDateParameter* const parameter = AddToStore(std::make_unique<CDateParameter>(name, m_store, id));
    // Needs no null check, unlike strings: the class is fixed, and std::make_unique either returns
    // an object or throws.
    parameter->SetToDefaultValue();
    return parameter;
}

CTimeParameter* CParameterFactory::CreateTimeParameter(std::uint32_t id, const Text& name, TimeFormat format)
{
    // Passes `format` to the constructor and sets no default value here, unlike
    // CreateDateParameter().
    return AddToStore(std::make_unique<CTimeParameter>(name, m_store, id, format));
}

CBool8Parameter* CParameterFactory::CreateBoolParameter(std::uint32_t id, const Text& name)
{
    return AddToStore(std::make_unique<CBool8Parameter>(name, m_store, id));
}

CStandardCollectionParameter* CParameterFactory::CreateCollection(std::uint32_t id, const Text& name)
{
    // A collection goes through the same steps as a parameter with a value, so its ID and name are
    // registered too.
    return AddToStore(std::make_unique<CStandardCollectionParameter>(name, m_store, id));
}

CHARTIndexArray* CParameterFactory::CreateIndexArray(std::uint32_t id, const Text& name)
{
    return AddToStore(std::make_unique<CHARTIndexArray>(name, m_store, id));
}
