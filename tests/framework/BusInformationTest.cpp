/*
 * Checks how the two kinds of bus address are read from XML, written back, cloned, compared and
 * tracked for changes. Both kinds are handled through CBusInformation in the round trip, while the
 * other tests use the concrete classes. Most checks depend on the dirty flag: a new or cloned
 * object is dirty, a successful read clears the flag, and writing leaves it alone. Errors are
 * compared as text that starts with the error code.
 */
#include "framework/data/MasterSlaveBusInfo.h"
#include "framework/data/SlaveAddressInfo.h"

#include "tests/framework/Failure.h"
#include "tests/framework/LogFile.h"

namespace {

// WriteToXML is compared with this as plain text, so the blank before ">" and the line breaks are
// part of the expected output.
Text InBusInformation(std::u16string_view address)
{
    return u"<BusInformation xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' >\n" +
           Text(address) + u"\n</BusInformation>";
}

// Returns "none" if the read succeeds. A new object is dirty, so the flag is reset first; neither
// a successful nor a failed read may set it again.
template <typename BusInformation>
std::string FailureToRead(std::u16string_view address)
{
    BusInformation bus;
    bus.ResetDirty();
    const std::string failure = Failure([&] { bus.ReadFromXML(InBusInformation(address)); });
    EXPECT_FALSE(bus.IsDirty());
    return failure;
}

} // namespace

TEST(BusInformation, ReadsTheXmlThatItHasWritten)
{
    const struct
    {
        std::unique_ptr<CBusInformation> bus;
        std::u16string_view empty;
        std::u16string_view full;
    } cases[] = {
        {std::make_unique<CSlaveAddressInfo>(), u"<SlaveAddress slaveAddress='' />",
         u"<SlaveAddress slaveAddress='12' fdt:readAccess='A&apos;B' fdt:writeAccess='&lt;' />"},
        {std::make_unique<CMasterSlaveBusInfo>(), u"<MasterSlaveBus busAddress='' busMasterConfigurationPart='' />",
         u"<MasterSlaveBus busAddress='12' busMasterConfigurationPart='00FF' fdt:readAccess='R' />"},
    };
    for (const auto& [bus, empty, full] : cases) {
        EXPECT_EQ(bus->WriteToXML(), InBusInformation(empty));
        EXPECT_TRUE(bus->IsDirty());
        bus->ReadFromXML(bus->WriteToXML()); // An empty address is valid.
        EXPECT_EQ(bus->WriteToXML(), InBusInformation(empty));
        // The BusInformation element is found below other elements too. Writing gives back only
        // this element, with the special characters escaped again.
        bus->ReadFromXML(u"<FDT><DtmDevice>" + InBusInformation(full) + u"</DtmDevice></FDT>");
        EXPECT_FALSE(bus->IsDirty());
        EXPECT_EQ(bus->WriteToXML(), InBusInformation(full));
        EXPECT_EQ(bus->GetNode().LocalName(), u"BusInformation");

        const std::unique_ptr<CBusInformation> clone = bus->Clone();
        EXPECT_TRUE(clone->IsDirty());
        EXPECT_EQ(clone->WriteToXML(), bus->WriteToXML());

        // A document without BusInformation is no error: it resets the object, including the
        // access attributes, to its empty state.
        bus->ReadFromXML(u"<other/>");
        EXPECT_FALSE(bus->IsDirty());
        EXPECT_EQ(bus->WriteToXML(), InBusInformation(empty));
    }
}

TEST(BusInformation, RejectsInvalidAddresses)
{
    // A missing SlaveAddress element is accepted, but a missing MasterSlaveBus element is not. If
    // the element exists, its address attribute is mandatory for both kinds.
    EXPECT_EQ(FailureToRead<CSlaveAddressInfo>(u""), "none");
    EXPECT_EQ(FailureToRead<CSlaveAddressInfo>(u"<SlaveAddress/>"), "558 //BusInformation/SlaveAddress/@slaveAddress");
    EXPECT_EQ(FailureToRead<CSlaveAddressInfo>(u"<SlaveAddress slaveAddress='-1'/>"), "550 Input format is not valid");
    EXPECT_EQ(FailureToRead<CMasterSlaveBusInfo>(u""), "558 //BusInformation/MasterSlaveBus/@busAddress");
    EXPECT_EQ(FailureToRead<CMasterSlaveBusInfo>(u"<MasterSlaveBus busAddress='x1'/>"),
              "550 Input format is not valid");
    EXPECT_EQ(FailureToRead<CMasterSlaveBusInfo>(u"<MasterSlaveBus busAddress='1'/>"),
              "558 //BusInformation/MasterSlaveBus/@busMasterConfigurationPart");
}

TEST(BusInformation, StoresTheAddressOfAHartDevice)
{
    CSlaveAddressInfo bus;
    EXPECT_EQ(Failure([&] { bus.GetSlaveAddress(); }), "550 Input is empty");
    bus.SetSlaveAddress(5);
    bus.ResetDirty();
    // Setting the value that is already stored does not count as a change.
    bus.SetSlaveAddress(5);
    EXPECT_FALSE(bus.IsDirty());
    bus.SetSlaveAddress(6);
    EXPECT_TRUE(bus.IsDirty());
    EXPECT_EQ(bus.GetSlaveAddress(), 6);

    // The read accepts 300 because it is a well-formed number. The range is checked only when the
    // address is requested as a number, whereas '-1' already fails in the read.
    bus.ReadFromXML(InBusInformation(u"<SlaveAddress slaveAddress='300'/>"));
    EXPECT_EQ(Failure([&] { bus.GetSlaveAddress(); }), "550 Value is out of range");
}

TEST(BusInformation, ComparesOnlyAddressesOfTheSameKind)
{
    const LogFile log;
    CSlaveAddressInfo slave, other;
    slave.ReadFromXML(InBusInformation(u"<SlaveAddress slaveAddress='5' fdt:readAccess='R'/>"));
    other.SetSlaveAddress(5);
    // The access attribute of `slave` is ignored; only the address decides.
    EXPECT_TRUE(slave.IsEqual(other));
    other.SetSlaveAddress(6);
    EXPECT_FALSE(slave.IsEqual(other));

    CMasterSlaveBusInfo master, same;
    master.ReadFromXML(InBusInformation(u"<MasterSlaveBus busAddress='5' busMasterConfigurationPart='0'/>"));
    EXPECT_FALSE(master.IsEqual(same));
    EXPECT_TRUE(master.IsEqual(*master.Clone()));
    EXPECT_EQ(log.Records(), "");

    // Comparing different kinds gives false to the caller in both directions, and the exception
    // behind it shows up only in the log.
    EXPECT_FALSE(master.IsEqual(slave));
    EXPECT_FALSE(slave.IsEqual(master));
    EXPECT_NE(log.Records().find("C++ Exception"), std::string::npos);
}
