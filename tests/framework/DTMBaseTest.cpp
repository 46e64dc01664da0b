#include "framework/DTMBase.h"

#include "peers/frame/Frame.h"
#include "tests/framework/LogFile.h"
#include "tests/framework/SameXml.h"
#include "tests/framework/TestDtm.h"

#include "platform/MessageLoop.h"

namespace {

const Bstr T1(u"T1");
const Bstr DeviceType(u"<fdt:DtmDeviceType xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">"
                      u"<fdt:VersionInformation name=\"Zorvik KX20 Multiplexer\"/></fdt:DtmDeviceType>");
const Bstr Operator(u"<FDT xmlns=\"x-schema:FDTUserInformationSchema.xml\" userLevel=\"operator\"/>");

constexpr std::u16string_view c_configured =
    u"<DTMInfo state=\"Configured\" dataSetState=\"default\" tag=\"KX20 [0]\" name=\"Zorvik KX20 Multiplexer\" "
    u"userLevel=\"operator\" isPrivateDialogEnabled=\"0\" modifiedInDevice=\"0\"/>";

class DTMBase : public testing::Test
{
protected:
    DTMBase() { InstallSatellites(); }

    ComPtr<TestDtm> AddDtm(const FrameScope& frame)
    {
        const ComPtr<TestDtm> dtm = MakeObject<TestDtm>();
        frame->Add({.systemTag = u"T1", .dtm = dtm->Identity()});
        return dtm;
    }

    const LogFile log;
};

} // namespace

TEST_F(DTMBase, LivesWithItsFrame)
{
    const FrameScope frame(FrameVersion::Fdt121);
    ComPtr<TestDtm> object = AddDtm(frame);
    IDtm& dtm = *object.Get();
    IDTMBaseServices& services = *object.Get();

    EXPECT_EQ(object.As<IPersistStreamInit>()->InitNew(), S_OK);
    EXPECT_EQ(Ask<IDtm2>(*object.Get(), &IDtm2::Environment2, T1.Get(), frame.Get(), Bstr(u"").Get()), VARIANT_TRUE);
    EXPECT_EQ(frame->TakeCalls(), u"GetXMLSchemaPath()\n");

    EXPECT_EQ(Ask(services, &IDTMBaseServices::LockDataSet), VARIANT_FALSE);
    EXPECT_EQ(log.Messages(), "Level: 1, KX20 [0]\nOperation rejected by the state machine\n"
                              "IFdtContainer::LockDataSet [State:NewEnabled]\n"
                              "Level: 2, KX20 [0]\nCannot lock DTM dataset\n\n");

    EXPECT_EQ(Ask(dtm, &IDtm::InitNew, DeviceType.Get()), VARIANT_TRUE);
    EXPECT_EQ(Ask(dtm, &IDtm::Config, Operator.Get()), VARIANT_TRUE);
    EXPECT_EQ(AskText(services, &IDTMBaseServices::GetDTMInfo), c_configured);

    object->GetDtm().TakeHooks();
    EXPECT_EQ(Ask(dtm, &IDtm::SetLanguage, 1031), VARIANT_TRUE);
    EXPECT_EQ(Ask(dtm, &IDtm::SetLanguage, 1031), VARIANT_TRUE);
    EXPECT_EQ(object->GetDtm().TakeHooks(), u"SetLanguage 1031\n");
    EXPECT_EQ(frame->TakeCalls(), u"OnFunctionChanged(T1)\n");

    EXPECT_EQ(Ask(dtm, &IDtm::PrepareToRelease), VARIANT_TRUE);
    EXPECT_EQ(object->GetDtm().GetStatus().GetState(), DTMState::Zombie);
    EXPECT_EQ(frame->TakeCalls(), u"LockDataSet(T1)\nSaveRequest(T1)\nOnParameterChanged(T1, )\nUnlockDataSet(T1)\n");
    MessageLoop::DispatchPending();
    EXPECT_EQ(frame->TakeCalls(), u"OnPreparedToRelease(T1)\n");
}
