#include "DeviceModel/parameters/ParameterFactory.h"

#include "DeviceModel/parameters/DateParameter.h"
#include "DeviceModel/parameters/EnumParameters.h"
#include "DeviceModel/parameters/HARTParameterInitializer.h"
#include "DeviceModel/parameters/IndexParameters.h"
#include "DeviceModel/parameters/StandardHartParameterInitializer.h"
#include "DeviceModel/parameters/StringParameter.h"
#include "tests/DeviceModel/TestParameterStore.h"

namespace {

struct Entry
{
    std::uint32_t id;
    Text entered;
    Text expected; // The displayed value, or the error text.
};

} // namespace

TEST(ParameterFactory, StoresEachTypeOfValueInItsBinaryFormat)
{
    TestParameterStore store;
    CStandardHartParameterInitializer(store.memory, nullptr, nullptr).Initialize();
    store.factory.CreateNumericParameter(10, u"", ValueType::EInt24);
    store.factory.CreateNumericParameter(11, u"", ValueType::EFloat);
    store.factory.CreateDateParameter(12, u"");
    store.factory.CreateStringParameter(13, u"", ValueType::EBitString, 16);
    store.factory.CreateStringParameter(14, u"", ValueType::EAscii, 4);
    EXPECT_EQ(store.ValuesAsHex(), "00"
                                   "000000000000"
                                   "00"
                                   "000000"
                                   "00000000"
                                   "010164"
                                   "0000"
                                   "00000000");

    const Entry entries[] = {
        {1, u"10", u"10"},
        {2, u"abc", u"ABC     "},
        {0, u"16", u"16"},
        {10, u"-2", u"-2"},
        {11, u"0.1", u"0.10"},
        {12, u"2024-2-29", u"2024-02-29"},
        {13, u"1000000000000001", u"1000000000000001"},
        {14, u"AB", Text(u"AB\0\0", 4)},
    };
    for (const auto& [id, entered, expected] : entries) {
        CParameterBase& parameter = *store.memory.GetParameter(id);
        Text error;
        EXPECT_TRUE(parameter.SetFromEngineeringValue(entered, error)) << ToUtf8(entered) << ToUtf8(error);
        EXPECT_EQ(parameter.GetEngineeringValue(), expected);
    }
    const std::string values = "0A"
                               "0420E0820820"
                               "10"
                               "FEFFFF"
                               "CDCCCC3D"
                               "1D027C"
                               "8001"
                               "41420000";
    EXPECT_EQ(store.ValuesAsHex(), values);

    const Entry rejected[] = {
        {1, u"16", u"##ENUMPARAMETER_VALUE_NOT_DEFINED"},
        {1, u"256", u"##ENUMPARAMETER_INVALID_VALUE"},
        {2, u"abcdefghi", u"##EDMERROR_ENGINEERING_VALUE_STRING_LENGTH_EXCEEDED"},
        {10, u"8388608", u"##EDMERROR_ENGINEERING_VALUE_OUT_OF_RANGE"},
    };
    for (const auto& [id, entered, reason] : rejected) {
        Text error;
        EXPECT_FALSE(store.memory.GetParameter(id)->SetFromEngineeringValue(entered, error)) << ToUtf8(entered);
        EXPECT_EQ(error, reason);
        EXPECT_EQ(store.ValuesAsHex(), values);
    }
}

TEST(ParameterFactory, ReturnsNullIfTheValueTypeDoesNotMatch)
{
    TestParameterStore store;
    for (std::int32_t code = 0; code <= 120; ++code) {
        const auto type = static_cast<ValueType>(code);
        const bool isNumber = (code >= 10 && code <= 13) || (code >= 18 && code <= 21) || code == 50 || code == 51;
        const CNumericParameter* const number = store.factory.CreateNumericParameter(1, u"", type);
        EXPECT_EQ(number != nullptr, isNumber) << code;
        if (number) {
            EXPECT_EQ(number->GetDataType(), type);
        }
        EXPECT_EQ(store.factory.CreateIndexParameter(1, u"", type) != nullptr, code >= 40 && code <= 43) << code;
        EXPECT_EQ(store.factory.CreateEnumParameter(1, u"", type) != nullptr, code >= 60 && code <= 63) << code;
        EXPECT_EQ(store.factory.CreateBitEnumParameter(1, u"", type) != nullptr, code >= 70 && code <= 73) << code;
        EXPECT_EQ(store.factory.CreateStringParameter(1, u"", type, 8) != nullptr, code >= 80 && code <= 82) << code;
    }
    const std::size_t size = store.ValuesAsHex().size();
    EXPECT_THROW(store.factory.CreateStringParameter(2, u"", ValueType::EPackedAscii, 6), std::range_error);
    EXPECT_FALSE(store.memory.HasParameter(2));
    EXPECT_EQ(store.ValuesAsHex().size(), size);
}

TEST(ParameterFactory, RegistersTheNamesOfItsParameters)
{
    TestParameterStore store;
    const INameLookup& names = store.services.GetNameLookup();
    CParameterFactory(store.memory, nullptr).CreateDateParameter(1, u"date");
    EXPECT_FALSE(names.HasName(u"date"));

    CParameterFactory factory(store.memory, &store.services);
    factory.CreateNumericParameter(2, u"", ValueType::EUInt8);
    EXPECT_FALSE(names.HasID(2));
    factory.CreateDateParameter(3, u"");
    EXPECT_TRUE(names.HasID(3));
    factory.CreateNumericParameter(4, u"loop", ValueType::EUInt8);
    EXPECT_EQ(names.GetIDForName(u"loop"), 4U);
}

TEST(ParameterInitializers, KeepTheParametersCreatedBeforeAnException)
{
    TestParameterStore store;
    CountingObserver::Counts counts;
    bool fails = false;
    const CreateParametersFunction createParameters = [&](IVirtualMemory& memory, ICommonServices* services,
                                                          IOperations*) {
        CParameterFactory factory(memory, services);
        factory.CreateNumericParameter(10, u"loop", ValueType::EUInt8)
            ->AddObserver(std::make_unique<CountingObserver>(counts));
        if (fails) throw 7;
        factory.CreateNumericParameter(11, u"index", ValueType::EUInt8);
    };
    CHARTParameterInitializer(createParameters, store.memory, &store.services, nullptr).Initialize();
    EXPECT_TRUE(store.memory.HasParameter(11));
    EXPECT_EQ(counts, (CountingObserver::Counts{1, 0}));
    const INameLookup& names = store.services.GetNameLookup();
    EXPECT_EQ(names.GetIDForName(u"polling_address"), 1U);
    EXPECT_EQ(names.GetIDForName(u"tag"), 2U);
    EXPECT_EQ(names.GetIDForName(u"device_status"), 0U);

    const auto& address = dynamic_cast<const CEnumParameter&>(*store.memory.GetParameter(1));
    EXPECT_EQ(address.GetPossibleValueCount(), 16U);
    EXPECT_EQ(address.GetLabelForValue(10), u"DIGIT_10");
    const auto& status = dynamic_cast<const CBitEnumParameter&>(*store.memory.GetParameter(0));
    EXPECT_EQ(status.GetStatusForValue(0x10), BitStatus::Ok);
    EXPECT_EQ(status.GetStatusForValue(0x80), BitStatus::Error);

    TestParameterStore other;
    fails = true;
    CHARTParameterInitializer(createParameters, other.memory, nullptr, nullptr).Initialize();
    EXPECT_TRUE(other.memory.HasParameter(10));
    EXPECT_FALSE(other.memory.HasParameter(11));
    EXPECT_EQ(counts, (CountingObserver::Counts{1, 0}));
}
