#include "DeviceModel/parameters/HARTIndexArray.h"
#include "DeviceModel/parameters/NumericParameter.h"
#include "DeviceModel/parameters/StandardCollectionParameter.h"
#include "framework/base/BaseException.h"
#include "tests/DeviceModel/TestParameterStore.h"

#include <functional>

namespace {

struct ReferenceParameters : testing::Test
{
    ReferenceParameters()
    {
        store.factory.CreateBitEnumParameter(0, u"", ValueType::EBitEnum8);
        store.factory.CreateNumericParameter(20, u"", ValueType::EUInt8);
        store.factory.CreateNumericParameter(21, u"", ValueType::EUInt16);
        store.factory.CreateNumericParameter(22, u"", ValueType::EUInt16);
        collection.AddMember(0, 21, u"", u"");
        collection.AddMember(1, 22, u"", u"");
        // Element 5 refers to member 0 or 1 of collection 30, depending on the value of parameter 20.
        array.AddElement({5, 30, {20, true}, u"", u""});
    }

    CParameterBase* Parameter(std::uint32_t id) { return store.memory.GetParameter(id); }

    TestParameterStore store;
    CStandardCollectionParameter& collection = *store.factory.CreateCollection(30, u"");
    CHARTIndexArray& array = *store.factory.CreateIndexArray(40, u"");
};

std::string FailureOf(const std::function<void()>& work)
{
    try {
        work();
    } catch (const CBaseException& error) {
        return std::to_string(static_cast<int>(error.GetErrorCode())) + " " + ToUtf8(error.GetErrorText());
    } catch (const std::exception& error) {
        return error.what();
    }
    return "";
}

} // namespace

TEST_F(ReferenceParameters, CanReadTheMemberIndexFromAnotherParameter)
{
    EXPECT_EQ(array.GetParameterAtIndex(5), Parameter(21));
    Text error;
    EXPECT_TRUE(Parameter(20)->SetFromEngineeringValue(u"1", error));
    EXPECT_EQ(array.GetParameterAtIndex(5), Parameter(22));
    EXPECT_EQ(FailureOf([&] { array.GetParameterAtIndex(6); }), "512 ##COLLECTION_PARAMETER_NOT_FOUND");
    EXPECT_EQ(FailureOf([&] { collection.AddMember(0, 22, u"", u""); }), "##COLLECTION_DUPLICATE_PARAMETER");
    EXPECT_EQ(collection.GetMemberID(0), 21U);
    EXPECT_TRUE(Parameter(20)->SetFromEngineeringValue(u"2", error));
    EXPECT_EQ(FailureOf([&] { array.GetParameterAtIndex(5); }), "##COLLECTION_PARAMETER_NOT_FOUND");

    const IndexReference path[] = {{5, false}, {0, false}};
    EXPECT_TRUE(Parameter(20)->SetFromEngineeringValue(u"1", error));
    EXPECT_EQ(ResolveIndexedParameter(store.memory, 40, path), Parameter(22));
    EXPECT_EQ(ResolveIndexedParameter(store.memory, 30, std::span(path).last(1)), Parameter(21));
    EXPECT_EQ(ResolveIndexedParameter(store.memory, 30, {}), Parameter(30));
    EXPECT_EQ(ResolveIndexedParameter(store.memory, 99, path), nullptr);
}

TEST_F(ReferenceParameters, ReplaceAnArrayElementOnlyIfItIsAPlaceholder)
{
    EXPECT_EQ(array.GetTransmitSize(), 0U); // Element 5 refers to a collection, which has no value to transmit.
    // Parameter id 0 makes element 7 a placeholder, so a second element 7 can replace it.
    array.AddElement({7, 0, {c_noIndex, true}, u"", u""});
    EXPECT_EQ(array.GetParameterAtIndex(7), Parameter(0));
    EXPECT_EQ(array.GetTransmitSize(), 1U);
    array.AddElement({7, 22, {}, u"", u""});
    EXPECT_EQ(array.GetParameterAtIndex(7), Parameter(22));
    EXPECT_EQ(FailureOf([&] { array.AddElement({7, 21, {}, u"", u""}); }), "##COLLECTION_DUPLICATE_PARAMETER");
    array.AddElement({8, 21, {0, false}, u"", u""}); // Parameter 21 is not a collection, so it has no member 0.
    EXPECT_EQ(FailureOf([&] { array.GetParameterAtIndex(8); }), "512 ##COLLECTION_PARAMETER_NOT_FOUND");
    EXPECT_EQ(array.GetTransmitSize(), 1U);
    EXPECT_EQ(FailureOf([&] { array.AddElement({8, 22, {}, u"", u""}); }), "##COLLECTION_DUPLICATE_PARAMETER");
}

TEST_F(ReferenceParameters, DistinguishTheHighestIndexFromAMissingIndex)
{
    CNumericParameter& index = *store.factory.CreateNumericParameter(23, u"", ValueType::EUInt32);
    index.GetValueWrapper().SetUInt32(0xFFFFFFFF);
    EXPECT_NE(ResolveIndexValue(store.memory, {23, true}), c_noIndex);
    EXPECT_THROW(collection.GetMember(static_cast<std::uint32_t>(ResolveIndexValue(store.memory, {23, true}))),
                 std::runtime_error);
}

TEST_F(ReferenceParameters, HaveNoValueOfTheirOwn)
{
    const std::string unsupported = "##DATATYPE_UNSUPPORTED_OPERATION";
    Text error;
    for (CParameterBase* const parameter : {Parameter(30), Parameter(40)}) {
        EXPECT_EQ(FailureOf([&] { parameter->GetEngineeringValue(); }), unsupported);
        EXPECT_EQ(FailureOf([&] { parameter->SetFromEngineeringValue(u"", error); }), unsupported);
        EXPECT_EQ(FailureOf([&] { parameter->GetData(); }), unsupported);
        EXPECT_EQ(FailureOf([&] { parameter->GetValueWrapper(); }), unsupported);
    }
    EXPECT_EQ(collection.GetMemberData(1), (std::vector<std::uint8_t>{0, 0}));
}
