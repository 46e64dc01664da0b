#include "DeviceModel/dataset/PersistenceService.h"

#include "DeviceModel/parameters/NumberParameters.h"
#include "framework/data/StringObject.h"
#include "tests/DeviceModel/RecordingFrame.h"
#include "tests/DeviceModel/Stores.h"
#include "tests/framework/Failure.h"
#include "tests/framework/SameXml.h"

namespace {

Text DataSet(std::u16string_view version, std::u16string_view online, std::u16string_view offline,
             std::u16string_view additional = {})
{
    return Text(u"<DeviceModel version=\"") + Text(version) + u"\"><OnlineData>" + Text(online) +
           u"</OnlineData><OfflineData>" + Text(offline) + u"</OfflineData><AdditionalData>" + Text(additional) +
           u"</AdditionalData></DeviceModel>";
}

// The tests start with the bytes 0102 (0x0201 in little-endian order) in the online store and 0A in the offline store.
class PersistenceService : public testing::Test
{
protected:
    PersistenceService()
    {
        stores.online.factory.CreateNumericParameter(1, u"a", ValueType::EUInt16)->GetValueWrapper().SetUInt16(0x0201);
        offline.GetValueWrapper().SetUInt8(10);
        stores.offline.memory.CreateBeforeImage();
        service.RememberInitialValues();
    }

    // Returns the values of the online store, the offline store, and the offline store's working copy, which contains
    // the unapplied changes.
    std::string Values() const
    {
        return stores.online.ValuesAsHex() + " " + stores.offline.ValuesAsHex() + " " +
               stores.offline.WorkingCopyAsHex();
    }

    Stores stores;
    CPrimitiveParameter& offline = *stores.offline.factory.CreateNumericParameter(1, u"a", ValueType::EUInt8);
    RecordingFrame frame;
    CPersistenceService service{stores.offline.services, stores.parameters, frame};
};

TEST_F(PersistenceService, SavesAndLoadsValuesWithoutUnappliedChanges)
{
    EXPECT_SAME_XML(service.WriteToXML(), DataSet(u"1", u"0102", u"0A"));
    offline.GetValueWrapper().SetUInt8(12);
    EXPECT_FALSE(service.IsDirty());
    EXPECT_SAME_XML(service.WriteToXML(), DataSet(u"1", u"0102", u"0A"));
    stores.offline.memory.ApplyBeforeImage();
    EXPECT_TRUE(service.IsDirty());
    EXPECT_SAME_XML(service.WriteToXML(), DataSet(u"1", u"0102", u"0C"));

    CountingObserver::Counts counts;
    offline.AddObserver(std::make_unique<CountingObserver>(counts));
    service.ReadFromXML(DataSet(u"01", u"ffee", u"0B"));
    EXPECT_EQ(Values(), "FFEE 0B 0B");
    EXPECT_EQ(counts.changed, 1);
    EXPECT_FALSE(service.IsDirty());

    EXPECT_EQ(frame.TakeSignals(), "");
}

// Other versions of the program save more or fewer parameters. Loading must reset missing parameters to their initial
// values.
TEST_F(PersistenceService, LoadsDataSetsWithMoreOrFewerParameters)
{
    for (int round = 0; round < 2; ++round) {
        service.ReadFromXML(DataSet(u"1", u"FF", u"010203"));
        EXPECT_EQ(Values(), "FF02 010203 010203");
        service.ReadFromXML(DataSet(u"1", u"FFEE", u""));
        EXPECT_EQ(Values(), "FFEE 0A 0A");
    }
    EXPECT_EQ(frame.TakeSignals(), "");
}

TEST_F(PersistenceService, ReportsWhyADataSetCannotBeLoaded)
{
    const struct
    {
        Text dataSet;
        std::string values;
        std::string key;
    } cases[] = {
        {DataSet(u"2", u"FFEE", u"0B"), "0102 0A 0A", "DATA_VERSION_MISMATCH"},
        {DataSet(u"1 ", u"FFEE", u"0B"), "0102 0A 0A", "LOADING_DATA"},
        {DataSet(u"", u"FFEE", u"0B"), "0102 0A 0A", "LOADING_DATA"},
        {u"no XML", "0102 0A 0A", "LOADING_DATA"},
        {DataSet(u"1", u"FFE", u"0B"), "0102 0A 0A", "LOADING_DATA"},
        {DataSet(u"1", u"FFEE", u"0x"), "FFEE 0A 0A", "LOADING_DATA"},
        {u"<DeviceModel version='1'><OnlineData/></DeviceModel>", "0102 0A 0A", "LOADING_DATA"},
    };
    for (const auto& [dataSet, values, key] : cases) {
        service.ReadFromXML(dataSet);
        EXPECT_EQ(Values(), values) << ToUtf8(dataSet);
        EXPECT_EQ(frame.TakeSignals(), "error ##PERSISTENCE_SERVICE_ERROR_" + key + "\n") << ToUtf8(dataSet);
    }
}

TEST_F(PersistenceService, SavesAndLoadsRegisteredObjects)
{
    CStringObject note, other;
    note.SetValue(u"a \"b\"");
    service.AddPersistence(note, u"Note");
    service.AddPersistence(other, u"Note");
    EXPECT_EQ(service.FindPersistence(u"Note"), &note);
    EXPECT_EQ(service.FindPersistence(u"note"), nullptr);
    EXPECT_SAME_XML(service.WriteToXML(), DataSet(u"1", u"0102", u"0A", u"<Note Note='a \"b\"'/>"));

    service.ReadFromXML(DataSet(u"1", u"", u"", u"<Later Later='x'/><Note Note='c'/>"));
    EXPECT_EQ(note.WriteToXML(), u"c");

    service.AddPersistence(other, u"no name");
    EXPECT_NE(Failure([&] { service.WriteToXML(); }), "none");
    EXPECT_EQ(frame.TakeSignals(), "error ##PERSISTENCE_SERVICE_ERROR_SAVING_DATA\n");
}

} // namespace
