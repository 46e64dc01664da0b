#include "fdt/IDtmParameter.h"
#include "platform/Stream.h"
#include "tests/core/InstalledDtm.h"

#include <algorithm>
#include <cstring>

namespace {

using Bytes = std::vector<std::uint8_t>;

constexpr std::size_t c_textCount = 80; // The byte of a data set that says how many texts follow.

Bytes::iterator Find(Bytes& dataSet, std::u16string_view text)
{
    const auto* const bytes = reinterpret_cast<const std::uint8_t*>(text.data());
    return std::search(dataSet.begin(), dataSet.end(), bytes, bytes + 2 * text.size());
}

// With another text of the same length in the place of the first one.
Bytes Change(Bytes dataSet, std::u16string_view text, std::u16string_view other)
{
    std::memcpy(&*Find(dataSet, text), other.data(), 2 * other.size());
    return dataSet;
}

class DataSet : public InstalledDtm
{
protected:
    ~DataSet() override { frame->TakeDown(u"T1"); }

    Bytes Save()
    {
        const ComPtr<IStream> stream = MakeMemoryStream();
        EXPECT_EQ(frame->Dtm(u"T1").dtm.As<IPersistStreamInit>()->Save(stream.Get(), false), S_OK);
        return ReadWhole(*stream);
    }

    // Into a new DTM. Answers what the frame hears until it is configured.
    Text Load(const Bytes& dataSet)
    {
        frame->TakeDown(u"T1");
        frame->Dtm(u"T1").dtm = ClassRegistry::Create(u"Tavrel.DTMCore");
        frame->Dtm(u"T1").dataSet = dataSet;
        frame->TakeCalls();
        frame->TakeUp(u"T1", DtmStage::Configured);
        return frame->TakeCalls();
    }

    // The text with the device's parameters.
    static Text Parameters(Bytes dataSet)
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

TEST_F(DataSet, HoldsTheParametersOfTheMultiplexer)
{
    frame->TakeUp(u"T1", DtmStage::Configured);
    Bytes saved = Save();
    EXPECT_EQ(saved[c_textCount], 4);
    const Text initial = Parameters(saved);
    EXPECT_EQ(ValueOf(initial, u"/DeviceModel/@version"), u"1");
    EXPECT_EQ(ValueOf(initial, u"/DeviceModel/OnlineData").size(), 11412U);
    EXPECT_EQ(ValueOf(initial, u"/DeviceModel/OfflineData").size(), 11412U);
    EXPECT_EQ(ValueOf(initial, u"/DeviceModel/AdditionalData"), u"");

    // Other values for busyretrycount and commretrycount.
    constexpr std::u16string_view c_element = u"<OfflineData>";
    constexpr std::u16string_view c_values = u"0304";
    std::memcpy(&*Find(saved, c_element) + 2 * (c_element.size() + 2 * 26), c_values.data(), 2 * c_values.size());
    EXPECT_EQ(Count(Load(saved), u"OnErrorMessage"), 0);
    EXPECT_NE(Parameters(saved), initial);
    EXPECT_EQ(Parameters(Save()), Parameters(saved));

    // The frame is not known yet while the data set is loaded.
    constexpr std::u16string_view c_version = u"version=\"1\"";
    *(Find(saved, c_version) + 2 * (c_version.size() - 2)) = '2';
    EXPECT_EQ(Count(Load(saved), u"OnErrorMessage(T1, The parameters of the multiplexer were saved by another version"),
              1);
    EXPECT_EQ(Parameters(Save()), initial);

    saved[c_textCount] = 3; // As data sets were before they had parameters.
    EXPECT_EQ(Count(Load(saved), u"OnErrorMessage"), 0);
    EXPECT_EQ(Parameters(Save()), initial);
}

// A multiplexer with such an address could never be reached.
TEST_F(DataSet, WithAnImpossibleAddressBringsTheUsualOne)
{
    frame->TakeUp(u"T1", DtmStage::Configured);
    const Bytes saved = Save();
    for (const std::u16string_view impossible : {u"slaveAddress=''  ", u"slaveAddress='99'"}) {
        EXPECT_EQ(Count(Load(Change(saved, u"slaveAddress='0' ", impossible)), u"OnErrorMessage"), 1);
        EXPECT_EQ(ValueOf(Ask(&IDtmParameter::GetParameters, Bstr(u"").Get()), u"//@slaveAddress"), u"0");
    }
}

// Another version of the program, or who repairs it, may still read it all.
TEST_F(DataSet, ThatWasReadInPartIsNotSavedOverUnasked)
{
    frame->TakeUp(u"T1", DtmStage::Configured);
    const Bytes saved = Save();
    Bytes shorter = saved;
    shorter[c_textCount] = 1;
    Bytes oldest = saved; // Version 1: nothing between the device type and the texts.
    oldest[c_textCount - 4] = 1;
    constexpr std::u16string_view c_typeEnd = u"</fdt:DtmDeviceType>";
    oldest.erase(Find(oldest, c_typeEnd) + 2 * c_typeEnd.size(), Find(oldest, u"Zorvik KX20 Multiplexer [0]") - 4);
    for (const Bytes& partly :
         {shorter, oldest, Change(saved, u"slaveAddress='0' ", u"slaveAddress='99'"),
          Change(saved, u"version=\"1\"", u"version=\"2\""), Change(saved, u"<OfflineData>", u"<OfflineData ")}) {
        Load(partly);
        frame->TakeDown(u"T1");
        EXPECT_EQ(Count(frame->TakeCalls(), u"SaveRequest"), 0);
    }
}

TEST_F(DataSet, ExportsNoVariables)
{
    frame->TakeUp(u"T1", DtmStage::Configured);
    const Text parameters = Ask(&IDtmParameter::GetParameters, Bstr(u"").Get());
    EXPECT_EQ(ValueOf(parameters, u"//SlaveAddress/@slaveAddress"), u"0");
    EXPECT_EQ(ValueOf(parameters, u"//ExportedVariables"), u"(none)");
}

} // namespace
