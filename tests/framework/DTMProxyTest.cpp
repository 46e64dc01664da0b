/*
 * The test runs a DTM in a simulated frame and lets it change the bus address of a child DTM
 * through a proxy, then lists the child through the linked DTM list. The child can ignore, reject
 * or accept the change, and the proxy must report success only if it was accepted.
 */
#include "framework/frame/DTMProxy.h"
#include "framework/communication/HartXMLBuilder.h"
#include "framework/data/SlaveAddressInfo.h"
#include "framework/frame/LinkedDTMList.h"
#include "peers/instrument/ChildDtm.h"
#include "tests/framework/Failure.h"
#include "tests/framework/TestDtm.h"

#include <gtest/gtest.h>

using DTMProxy = DtmTest;

TEST_F(DTMProxy, ChangesTheBusAddressOfAnotherDtm)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> dtm = AddDtm(frame, DtmStage::Configured);
    const auto child = MakeObject<ChildDtm>(frame->Log(), u"child");
    child->address = u"3";
    child->tag = u"{0C}"; // Must not be translated, even though it looks like a text key.
    frame->AddDtm({.systemTag = u"C1", .dtm = child->Identity(), .channelPath = u"T1/Channel_001"});

    const auto changeAddress = [&] {
        return Failure([&] {
            CSlaveAddressInfo address;
            address.SetSlaveAddress(0);
            CDTMProxy(dtm->GetDtm().GetContainerServices(), u"C1").SetBusInformation(address);
        });
    };
    // The child raises no objection here but keeps its address, and this must give the same error
    // as an open rejection.
    child->addressChange = ChildDtm::AddressChange::Ignored;
    EXPECT_EQ(changeAddress(), "541 ");
    child->addressChange = ChildDtm::AddressChange::Rejected;
    EXPECT_EQ(changeAddress(), "541 ");
    child->addressChange = ChildDtm::AddressChange::Accepted;
    EXPECT_EQ(changeAddress(), "none");
    EXPECT_EQ(child->address, u"0");
    EXPECT_EQ(child->tag, u"{0C}");
    // The two failed attempts must have released their references as well.
    EXPECT_EQ(frame->CountUnreleasedReferences(), 0);
    EXPECT_EQ(Failure([&] { CDTMProxy(dtm->GetDtm().GetContainerServices(), u"none").LoadDTM(); }), "539 ");

    CLinkedDTMList list;
    list.SetContainerServices(dtm->GetDtm().GetContainerServices());
    EXPECT_EQ(Failure([&] { list.Refresh(u"T1", u"T1/Channel_001", u"other"); }), "557 other");
    // An unknown protocol is an error, but the id must be accepted in lower case.
    list.Refresh(u"T1", u"T1/Channel_001", ToLower(c_hartProtocolId));
    ASSERT_EQ(list.GetCount(), 1u);
    EXPECT_EQ(list.GetAt(0).GetTag(), u"{0C}");
    EXPECT_EQ(list.GetAt(0).GetDeviceTypeName(), u"Transmitter");
}
