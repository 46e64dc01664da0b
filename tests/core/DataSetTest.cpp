#include "fdt/IDtmParameter.h"
#include "platform/Stream.h"
#include "tests/core/InstalledDtm.h"

#include <algorithm>
#include <cstring>

namespace {

using Bytes = std::vector<std::uint8_t>;

// A data set contains one string for each saved object. The number of strings is at this byte offset.
constexpr std::size_t c_stringCountOffset = 80;

Bytes::iterator Find(Bytes& dataSet, std::u16string_view text)
{
    const auto* const bytes = reinterpret_cast<const std::uint8_t*>(text.data());
    return std::search(dataSet.begin(), dataSet.end(), bytes, bytes + 2 * text.size());
}

// Replaces `text` with `other`, which must have the same length.
Bytes ReplaceText(Bytes dataSet, std::u16string_view text, std::u16string_view other)
{
    std::memcpy(&*Find(dataSet, text), other.data(), 2 * other.size());
    return dataSet;
}

class DataSet : public InstalledDtm
{
protected:
    ~DataSet() override { frame->ShutDownDtm(u"T1"); }

    Bytes Save()
    {
        const ComPtr<IStream> stream = MakeMemoryStream();
        EXPECT_EQ(frame->GetEntry(u"T1").dtm.As<IPersistStreamInit>()->Save(stream.Get(), false), S_OK);
        return ReadAllBytes(*stream);
    }

    // Loads the data set into a new DTM. Returns the calls that the frame receives until the DTM is configured.
    Text Load(const Bytes& dataSet)
    {
        frame->ShutDownDtm(u"T1");
        frame->GetEntry(u"T1").dtm = ClassRegistry::Create(u"Tavrel.DTMCore");
        frame->GetEntry(u"T1").dataSet = dataSet;
        frame->TakeCalls();
        frame->AdvanceDtm(u"T1", DtmStage::Configured);
        return frame->TakeCalls();
    }

    // Returns the XML document with the device's parameters, or an empty string if the data set has none.
    static Text ExtractParameters(Bytes dataSet)
    {
        constexpr std::u16string_view c_end = u"</DeviceModel>";
        const auto first = Find(dataSet, u"<DeviceModel");
        const auto last = Find(dataSet, c_end);
        if (last == dataSet.end()) return {};
        Text text(static_cast<std::size_t>(last - first) / 2 + c_end.size(), u' ');
        std::memcpy(text.data(), &*first, 2 * text.size());
        return text;
    }
};

TEST_F(DataSet, ContainsTheParametersOfTheMultiplexer)
{
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    Bytes saved = Save();
    EXPECT_EQ(saved[c_stringCountOffset], 4);
    const Text initial = ExtractParameters(saved);
    EXPECT_EQ(ValueOf(initial, u"/DeviceModel/@version"), u"1");
    EXPECT_EQ(ValueOf(initial, u"/DeviceModel/OnlineData").size(), 11412U);
    EXPECT_EQ(ValueOf(initial, u"/DeviceModel/OfflineData").size(), 11412U);
    EXPECT_EQ(ValueOf(initial, u"/DeviceModel/AdditionalData"), u"");

    // Change the stored values of busyretrycount and commretrycount.
    constexpr std::u16string_view c_element = u"<OfflineData>";
    constexpr std::u16string_view c_values = u"0304";
    std::memcpy(&*Find(saved, c_element) + 2 * (c_element.size() + 2 * 26), c_values.data(), 2 * c_values.size());
    EXPECT_EQ(Count(Load(saved), u"OnErrorMessage"), 0);
    EXPECT_NE(ExtractParameters(saved), initial);
    EXPECT_EQ(ExtractParameters(Save()), ExtractParameters(saved));

    // The DTM must report an error, because it cannot load parameters saved by another DTM version.
    constexpr std::u16string_view c_version = u"version=\"1\"";
    *(Find(saved, c_version) + 2 * (c_version.size() - 2)) = '2';
    EXPECT_EQ(Count(Load(saved), u"OnErrorMessage(T1, The parameters of the multiplexer were saved by another version"),
              1);
    EXPECT_EQ(ExtractParameters(Save()), initial);

    saved[c_stringCountOffset] = 3; // Older data sets have three strings and no parameters.
    EXPECT_EQ(Count(Load(saved), u"OnErrorMessage"), 0);
    EXPECT_EQ(ExtractParameters(Save()), initial);
}

// The DTM must not load an invalid address, because it could then never reach the multiplexer.
TEST_F(DataSet, WithAnInvalidAddressLoadsTheDefaultAddress)
{
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    const Bytes saved = Save();
    for (const std::u16string_view invalidAddress : {u"slaveAddress=''  ", u"slaveAddress='99'"}) {
        EXPECT_EQ(Count(Load(ReplaceText(saved, u"slaveAddress='0' ", invalidAddress)), u"OnErrorMessage"), 1);
        EXPECT_EQ(ValueOf(GetText(&IDtmParameter::GetParameters, Bstr(u"").Get()), u"//@slaveAddress"), u"0");
    }
}

// The DTM must not ask the frame to save a partly read data set: another DTM version may be able to read the rest.
TEST_F(DataSet, ThatWasOnlyPartlyReadIsNotOverwrittenAutomatically)
{
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    const Bytes saved = Save();
    Bytes shorter = saved;
    shorter[c_stringCountOffset] = 1;
    Bytes oldest = saved; // In version 1 of the format, the strings directly follow the device type.
    oldest[c_stringCountOffset - 4] = 1;
    constexpr std::u16string_view c_typeEnd = u"</fdt:DtmDeviceType>";
    oldest.erase(Find(oldest, c_typeEnd) + 2 * c_typeEnd.size(), Find(oldest, u"Zorvik KX20 Multiplexer [0]") - 4);
    for (const Bytes& partlyReadable : {shorter, oldest, ReplaceText(saved, u"slaveAddress='0' ", u"slaveAddress='99'"),
                                        ReplaceText(saved, u"version=\"1\"", u"version=\"2\""),
                                        ReplaceText(saved, u"<OfflineData>", u"<OfflineData ")}) {
        Load(partlyReadable);
        frame->ShutDownDtm(u"T1");
        EXPECT_EQ(Count(frame->TakeCalls(), u"SaveRequest"), 0);
    }
}

TEST_F(DataSet, HasNoExportedVariables)
{
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    const Text parameters = GetText(&IDtmParameter::GetParameters, Bstr(u"").Get());
    EXPECT_EQ(ValueOf(parameters, u"//SlaveAddress/@slaveAddress"), u"0");
    EXPECT_EQ(ValueOf(parameters, u"//ExportedVariables"), u"(none)");
}

} // namespace
