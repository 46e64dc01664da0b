/*
 * Checks how IContainerServices uses the frame's topology to find, create and delete child DTMs
 * and to ask which protocols they require. The tests first put entries into the simulated frame,
 * then call the services and compare the results. Failure() turns an exception into text that
 * begins with the error code, so that errors can be compared like values.
 */
#include "framework/frame/IContainerServices.h"

#include "tests/framework/Failure.h"
#include "tests/framework/TestDtm.h"

using FrameServices = DtmTest;

namespace {

// A minimal child DTM that requires the HART protocol.
class Child final : public ComObject<IDtmParameter>
{
    // Detach() hands the string over to the caller, which has to free it, as COM requires for an
    // output parameter.
    HRESULT GetParameters(BSTR, BSTR* parameters) override
    {
        *parameters = Bstr(u"<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
                           u"<fdt:DtmDeviceType><fdt:BusCategories><fdt:BusCategory busCategory='HART'/>"
                           u"</fdt:BusCategories></fdt:DtmDeviceType></FDT>")
                          .Detach();
        return S_OK;
    }
    HRESULT SetParameters(BSTR, BSTR, VARIANT_BOOL*) override { return E_NOTIMPL; }
};

} // namespace

TEST_F(FrameServices, FindTheChildrenOfAChannel)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    object->GetDtm().AddMinimalChannel(u"Channel_001", u"T1/Channel_001");
    frame->AddDtm({.systemTag = u"C1", .channelPath = u"T1/Channel_001"});
    frame->AddDtm({.systemTag = u"C2", .channelPath = u"T1/Channel_001"});
    IContainerServices& services = object->GetDtm().GetContainerServices();

    // The list is not empty at first, to show that both calls append to it. Each adds C1 and C2
    // without removing duplicates, which makes five entries.
    std::vector<Text> systemTags = {u"first"};
    services.GetChildren(u"Channel_001", systemTags);
    services.GetLinkedDTMs(u"T1", u"T1/Channel_001", systemTags);
    EXPECT_EQ(systemTags, std::vector<Text>({u"first", u"C1", u"C2", u"C1", u"C2"}));

    EXPECT_EQ(services.CreateChild(u"Channel_001", u"C3"), u"C3");
    EXPECT_EQ(frame->GetEntry(u"C3").channelPath, u"T1/Channel_001");
    services.DeleteChild(u"Channel_001", u"C3");
    EXPECT_THROW(frame->GetEntry(u"C3"), std::invalid_argument);

    // The call itself succeeds here, hence hr=0, but the answer false must raise an error too. In
    // the next step, the HRESULT reports the failure.
    frame->SetResult(u"DeleteChild", false);
    EXPECT_EQ(Failure([&] { services.DeleteChild(u"Channel_001", u"C1"); }), "583 IFdtTopology::DeleteChild hr=0");
    frame->SetError(u"CreateChild");
    EXPECT_EQ(Failure([&] { services.CreateChild(u"Channel_001", u"C4"); }),
              "583 IFdtTopology::CreateChild hr=-2147467259");
    // This channel was never added, so the error differs from that of a failed topology call: 582
    // instead of 583.
    EXPECT_EQ(Failure([&] { services.GetChildren(u"Channel_002", systemTags); }), "582 ");

    // Without IFdtTopology, GetChildren() throws an exception, but GetLinkedDTMs() just logs a warning.
    frame->RemoveInterface<IFdtTopology>();
    EXPECT_EQ(Failure([&] { services.GetChildren(u"Channel_001", systemTags); }), "540 IFdtTopology");
    services.GetLinkedDTMs(u"T1", u"T1/Channel_001", systemTags);
    EXPECT_EQ(systemTags.size(), 5U);
    EXPECT_EQ(log.Messages(), "Level: 2, KX20 [0]\nContainer application does not suppoert IFdtTopology\n\n");
}

TEST_F(FrameServices, CheckTheProtocolsOfChildren)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    IContainerServices& services = object->GetDtm().GetContainerServices();
    frame->AddDtm({.systemTag = u"C1", .dtm = MakeObject<Child>()->Identity()});
    // This child has no IDtmParameter, so the DTM cannot read its protocols.
    frame->AddDtm({.systemTag = u"C2", .dtm = MakeObject<MinimalChannel>(u"", 0, u"")->Identity()});

    // The comparison ignores case: the child's document says HART.
    EXPECT_TRUE(services.IsProtocolRequired(u"C1", u"hart"));
    EXPECT_FALSE(services.IsProtocolRequired(u"C1", u"profibus"));
    EXPECT_FALSE(services.IsProtocolRequired(u"C2", u"hart"));
    // Asking a child for its protocols must not leave a reference behind, even if the child lacks
    // the interface.
    EXPECT_EQ(frame->CountUnreleasedReferences(), 0);
}
