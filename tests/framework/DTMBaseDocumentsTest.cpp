/*
 * Sends a DTM's XML documents across its COM interfaces inside a simulated frame application and
 * checks the answers: information, parameters and device identification. A test opens a FrameScope
 * for one frame version, advances a DTM to the stage it needs, sets data or hooks on the inner
 * object and then calls it through CallForText or CallForBool. Where the frame matters,
 * TakeCalls() returns the calls recorded since the last take and empties the list, so the order of
 * calls and takes decides what an expectation covers.
 */
#include "framework/data/DTMParameterDocument.h"
#include "framework/data/PersistenceManager.h"
#include "framework/frame/IFdtInterfaceAccess.h"
#include "tests/framework/InformationDocument.h"
#include "tests/framework/SameXml.h"
#include "tests/framework/TestDtm.h"

using DTMBaseDocuments = DtmTest;

TEST_F(DTMBaseDocuments, AdaptTheInformationToTheVersionOfTheFrame)
{
    // Both frame versions are served from the same source document. A 1.2.1 frame gets it as
    // supplied, while a 1.2 frame gets the form spelled out here, whose FDTVersion has just major
    // 1 and minor 2.
    const struct
    {
        FrameVersion version;
        std::u16string_view expected;
    } cases[] = {
        {FrameVersion::Fdt121, c_informationDocument},
        {FrameVersion::Fdt12,
         u"<FDT xmlns='x-schema:DTMInformationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DtmInfo>"
         u"<FDTVersion major='1' minor='2'/><DtmDeviceTypes><fdt:DtmDeviceType><fdt:VersionInformation name='N'/>"
         u"<fdt:DeviceIcon path='b'/></fdt:DtmDeviceType></DtmDeviceTypes></DtmInfo></FDT>"},
    };
    for (const auto& [version, expected] : cases) {
        const FrameScope frame(version);
        const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Created);
        object->GetDtm().informationDocument = c_informationDocument;
        // GetInformation() returns an empty string until the DTM is connected to its frame.
        EXPECT_EQ(CallForText<IDtmInformation>(*object, &IDtmInformation::GetInformation), u"");
        frame->AdvanceDtm(u"T1", DtmStage::ConnectedToFrame);
        EXPECT_SAME_XML(CallForText<IDtmInformation>(*object, &IDtmInformation::GetInformation), expected);

        // The DTM has already read the document, so this change has no effect.
        object->GetDtm().informationDocument = u"another";
        EXPECT_SAME_XML(CallForText<IDtmInformation>(*object, &IDtmInformation::GetInformation), expected);
    }
}

TEST_F(DTMBaseDocuments, AcceptChangedParameters)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    // The path is arbitrary; the answer is still a whole document, in which the code below finds
    // DtmDevice and the attributes of the root.
    const auto get = [&] {
        return CallForText<IDtmParameter>(*object, &IDtmParameter::GetParameters, Bstr(u"any path").Get());
    };
    const auto set = [&](const Text& parameters) {
        return CallForBool<IDtmParameter>(*object, &IDtmParameter::SetParameters, BSTR{}, Bstr(parameters).Get());
    };

    const XmlDocument document = LoadXml(get()).document;
    // Editing the DTM's own output keeps the rest of the document acceptable, so the tag is the
    // one difference that the hook can see.
    document.SelectOne(u"//DtmDevice").SetAttribute(u"fdt:tag", u"{A1}", u"x-schema:FDTDataTypesSchema.xml");
    Text tag;
    object->GetDtm().onSetParameters = [&](CDTMParameterDocument& parameters) {
        tag = parameters.GetTag();
        return true;
    };
    EXPECT_EQ(set(document.ToXml()), VARIANT_TRUE);
    EXPECT_EQ(tag, u"{A1}");
    // The lock encloses both the save request and the change notification. The second argument of
    // OnParameterChanged is empty here.
    EXPECT_EQ(frame->TakeCalls(), u"LockDataSet(T1)\nSaveRequest(T1)\nOnParameterChanged(T1, )\nUnlockDataSet(T1)\n");
    const XmlDocument next = LoadXml(get()).document;
    // Saving does not reset dataSetState: the document still says validModified although its
    // storageState is already persistent.
    EXPECT_EQ(next.RootElement().AttributeValue(u"fdt:dataSetState"), u"validModified");
    EXPECT_EQ(next.RootElement().AttributeValue(u"fdt:storageState"), u"persistent");
    EXPECT_EQ(log.Messages(), "");

    // The DTM must release the lock after every failure.
    object->GetDtm().onSetParameters = [](CDTMParameterDocument&) -> bool {
        // The exception must not leave the COM call. It becomes VARIANT_FALSE and a message with
        // the text of the error code; the hook's own text does not reach the user.
        throw CBaseException(u"hook", BaseErrorCode::InvalidArgument);
    };
    EXPECT_EQ(set(document.ToXml()), VARIANT_FALSE);
    EXPECT_EQ(frame->TakeCalls(),
              u"LockDataSet(T1)\n"
              u"OnErrorMessage(T1, New parameter document is not accepted by user: \r\nInvalid function argument)\n"
              u"UnlockDataSet(T1)\n");
    // The throwing hook is still installed, yet no OnErrorMessage appears, so this document is
    // refused before the hook runs.
    EXPECT_EQ(set(u"<FDT/>"), VARIANT_FALSE);
    EXPECT_EQ(frame->TakeCalls(), u"LockDataSet(T1)\nUnlockDataSet(T1)\n");

    // The frame has locked the data set for itself, so the DTM must reject changes without requesting a lock.
    object->GetDtm().onSetParameters = [](CDTMParameterDocument&) { return true; };
    object->GetDtm()._OnLockDataSet(nullptr, nullptr);
    EXPECT_EQ(set(document.ToXml()), VARIANT_FALSE);
    EXPECT_EQ(frame->TakeCalls(), u"");
    VARIANT_BOOL ignored = VARIANT_FALSE;
    object->GetDtm()._OnUnlockDataSet(nullptr, nullptr, &ignored);
    // The same document is accepted again after the unlock, so the refusal above came from the
    // frame's lock and not from the content.
    EXPECT_EQ(set(document.ToXml()), VARIANT_TRUE);
}

TEST_F(DTMBaseDocuments, ThrowIfAnyVariableIsUnknown)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    // An apostrophe would end a quoted literal if the name were pasted unchanged into a query, so
    // this name has to survive the round trip through both methods.
    object->GetDtm().exportedVariableNames = {u"it's", u"span"};
    Text parameters = CallForText<IDtmParameter>(*object, &IDtmParameter::GetParameters, BSTR{});
    const auto set = [&] {
        return CallForBool<IDtmParameter>(*object, &IDtmParameter::SetParameters, BSTR{}, Bstr(parameters).Get());
    };
    EXPECT_NE(parameters.find(u"it's"), Text::npos);
    EXPECT_EQ(set(), VARIANT_TRUE);

    // Drops the calls of the successful change, so that the next take shows the rejected one
    // alone.
    frame->TakeCalls();
    // Pasted between apostrophes, this name would read '' or '1'='1', a condition that is true for
    // any variable. The lookup has to treat it as a plain name, which is not among the exported
    // ones.
    parameters.replace(parameters.find(u"span"), 4, u"' or '1'='1");
    EXPECT_EQ(set(), VARIANT_FALSE);
    EXPECT_EQ(frame->TakeCalls(),
              u"LockDataSet(T1)\n"
              u"OnErrorMessage(T1, Error: Unknown exported variable detected in parameters document. Reject!)\n"
              u"UnlockDataSet(T1)\n");
}

TEST_F(DTMBaseDocuments, RejectParametersIfTheUserIsAnObserver)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = MakeObject<TestDtm>();
    // The DTM is registered by hand here because the entry needs its own user level, which takes
    // effect when the DTM is configured.
    frame->AddDtm({.systemTag = u"T1", .dtm = object->Identity(), .userLevel = u"observer"});
    frame->AdvanceDtm(u"T1", DtmStage::Configured);
    frame->TakeCalls();
    // The user level is checked before the document and the lock: the log names the level although
    // the document is null, and the frame receives no call.
    EXPECT_EQ(CallForBool<IDtmParameter>(*object, &IDtmParameter::SetParameters, BSTR{}, BSTR{}), VARIANT_FALSE);
    EXPECT_EQ(frame->TakeCalls(), u"");
    EXPECT_EQ(log.Messages(), "Level: 2, KX20 [0]\nSetParameters not accepted. (User level = observer)\n\n");
}

TEST_F(DTMBaseDocuments, ReturnTheIdentificationOfADeviceType)
{
    const FrameScope frame(FrameVersion::Fdt121);
    const ComPtr<TestDtm> object = AddDtm(frame, DtmStage::Configured);
    constexpr std::u16string_view c_hart = u"036D1498-387B-11D4-86E1-00E0987270B9";
    const auto getIdentification = [&](std::u16string_view name, std::u16string_view protocol) {
        // The device type offers two protocols, c_hart and "other", so "unknown" in the cases
        // below is one that it does not list.
        const Bstr deviceType(u"<fdt:DtmDeviceType xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
                              u"<fdt:VersionInformation name='" +
                              Text(name) + u"'/><fdt:BusCategories><fdt:BusCategory busCategory='" + Text(c_hart) +
                              u"'/><fdt:BusCategory busCategory='other'/></fdt:BusCategories></fdt:DtmDeviceType>");
        return CallForText<IDtmInformation2>(*object, &IDtmInformation2::GetDeviceIdentificationInformation,
                                             deviceType.Get(), Bstr(protocol).Get());
    };
    // A problem with the hook's text is reported but the text is still returned, as with the
    // malformed <Id or the protocol without a schema. An unsupported protocol or device type
    // instead gives an empty answer, even though the hook has <Id/> ready.
    const struct
    {
        std::u16string_view name, protocol;
        Text identification; // Returned by Callback_GetDeviceIdentificationInformation().
        Text answer, calls;
    } cases[] = {
        {u"Zorvik KX20 Multiplexer", c_hart, u"<Id/>", u"<Id/>", u""},
        {u"Zorvik KX20 Multiplexer", c_hart, u"<Id", u"<Id", u"OnErrorMessage(T1, Invalid XML format)\n"},
        {u"Zorvik KX20 Multiplexer", u"other", u"<Id/>", u"<Id/>",
         u"OnErrorMessage(T1, Protocol specific schema not found)\n"},
        {u"Zorvik KX20 Multiplexer", u"unknown", u"<Id/>", u"", u"OnErrorMessage(T1, Protocol is not supported)\n"},
        {u"Lamp", c_hart, u"<Id/>", u"", u"OnErrorMessage(T1, Device type not supported)\n"},
    };
    for (const auto& [name, protocol, identification, answer, calls] : cases) {
        object->GetDtm().deviceIdentification = identification;
        EXPECT_EQ(getIdentification(name, protocol), answer);
        EXPECT_EQ(frame->TakeCalls(), calls);
    }
}
