/*
 * Checks how printed reports are assembled for DTM functions. A report is either a list of
 * sections and parameters, a printout of the menus of a user interface, or a ready-made text
 * registered by the caller. The fixture fills an offline and an online store, builds a small menu
 * tree and connects the service to a simulated device and a recording frame. Tests then compare a
 * compact text form of the report with the requests sent to the device and the calls made to the
 * frame. Time comes from a test clock, because the age of a value decides whether it is requested
 * again.
 */
#include "DeviceModel/dataset/DocumentationService.h"

#include "DeviceModel/dataset/AuditService.h"
#include "DeviceModel/descriptions/MenuBuilder.h"
#include "DeviceModel/parameters/EnumParameters.h"
#include "DeviceModel/parameters/NumberParameters.h"
#include "fdt/UserInterfaces.h"
#include "framework/base/XMLLoader.h"
#include "framework/frame/FunctionManager.h"
#include "platform/Clock.h"
#include "tests/DeviceModel/SimulatedDevice.h"
#include "tests/DeviceModel/Stores.h"
#include "tests/framework/Failure.h"
#include "tests/framework/SameXml.h"
#include "tests/framework/TestDtm.h"

namespace {

// Both stores get the same ids and labels, so a test can print from either one. The calls recorded
// by the frame accumulate until TakeCalls() fetches them, so a test must empty the record before a
// step whose calls it wants to check alone.
class DocumentationService : public DtmTest
{
protected:
    DocumentationService()
    {
        for (const std::uint32_t id : {1, 2, 3}) {
            for (TestParameterStore* const store : {&stores.offline, &stores.online}) {
                CNumericParameter& parameter = *store->factory.CreateNumericParameter(id, u"", ValueType::EUInt8);
                // Ids 1, 2 and 3 hold the values 3, 4 and 5, so a report that mixed up ids and
                // values would be noticed.
                parameter.GetValueWrapper().SetUInt8(static_cast<std::uint8_t>(2 + id));
                parameter.SetLabel(u"p" + NumberToText(id));
            }
        }
        // The resulting tree is Loop with parameters 1 and 2 and a submenu More with parameter 3.
        // Every OpenMenu() needs its CloseMenu(), the inner one first.
        userInterface.BeginMenus(c_onlineControlProgId, false);
        userInterface.OpenMenu(u"Loop", {}, true);
        userInterface.AddParameter(1, true, false);
        userInterface.AddSeparator(u"---", true);
        userInterface.AddParameter(2, true, false);
        userInterface.OpenMenu(u"More", {}, true);
        userInterface.AddParameter(3, true, false);
        userInterface.CloseMenu();
        userInterface.CloseMenu();
        service.SetUIService(&userInterface);
        // Drops the calls recorded during set-up, so that a test sees only those it causes itself.
        frame->TakeCalls();
    }

    // Returns a list of variables as a string. For example, "[R: ##p1=3 ]" is a list named R, in which the variable
    // ##p1 has the value 3.
    static std::string Describe(const XmlNode& list)
    {
        std::string text = "[" + ToUtf8(list.AttributeValue(u"fdt:name").value_or(u"")) + ": ";
        // Nested lists are described recursively. Every other child must carry a name and a
        // display text, because both attributes are read without a fallback.
        for (const XmlNode& child : list.Children())
            text +=
                child.Name() == u"DocumentVariables"
                    ? Describe(child)
                    : ToUtf8(*child.AttributeValue(u"fdt:name") + u"=" + *child.AttributeValue(u"fdt:display")) + " ";
        return text + "]";
    }
    // Creates the printed report for a DTM function. Returns the values in the report, such as "[R: ##p1=3 ]", and
    // stores the report's title in `title`.
    std::string Print(std::int32_t function, bool uploadAllowed = false)
    {
        const Text xml = service.GetDocumentation(function, uploadAllowed);
        // Without a report, `title` keeps the value of the previous one.
        if (xml.empty()) return "";
        EXPECT_EQ(Failure([&] { GetXMLLoader().Validate(u"Test", xml, true); }), "none");
        const XmlDocument document = LoadXml(xml).document;
        title = document.SelectOne(u"/FDT/@title").InnerText();
        return Describe(document.SelectOne(u"/FDT/DocumentVariables"));
    }

    // The order of these members matters: they are constructed from top to bottom, and the later
    // ones receive references to the earlier ones. The service comes after everything it is built
    // on and is therefore destroyed before it.
    const TestClock clock;
    const FrameScope frame{FrameVersion::Fdt121};
    const ComPtr<TestDtm> dtm = AddDtm(frame, DtmStage::Configured);
    Stores stores;
    SimulatedDevice device{stores.parameters};
    CAuditService audit{stores.online.services, dtm->GetDtm().GetNotification()};
    CMenuBuilder userInterface{stores.parameters, stores.online.services, audit, nullptr};
    CDocumentationService service{stores.online.services, stores.parameters, dtm->GetDtm(), device};
    Text title;
};

TEST_F(DocumentationService, PrintsTheParametersOfEachSection)
{
    EXPECT_TRUE(service.CreateDocumentation(9, u"T", u"R"));
    // The second call for the same function is refused and does not replace the first title or
    // root name, as the checks below show.
    EXPECT_FALSE(service.CreateDocumentation(9, u"", u""));
    EXPECT_TRUE(service.AddSectionParameter(1, 9, 0));
    EXPECT_TRUE(service.AddSectionParameter(99, 9, 0)); // Parameter 99 does not exist and is not printed.
    EXPECT_EQ(Print(9), "[R: ##p1=3 ]");
    EXPECT_EQ(title, u"T");

    // A parameter that is hidden in the offline store is left out of the report, although it can
    // still be added to a section.
    stores.offline.memory.GetPrimitiveParameter(2).SetVisible(false);
    EXPECT_TRUE(service.CreateDocumentation(10, u"", u""));
    EXPECT_TRUE(service.AddSection(7, u"S", 10));
    EXPECT_FALSE(service.AddSection(7, u"S", 10));
    for (const std::uint32_t id : {3, 2, 1, 3})
        service.AddSectionParameter(id, 10, 7);
    // The loop above added id 3 twice, yet one removal is enough to take it out of the section.
    EXPECT_TRUE(service.RemoveSectionParameter(3, 10, 7));
    service.AddSectionParameter(3, 10, 0);
    // Parameters of section 0 get a list named General as soon as there is another section, and it
    // comes first even though its parameter was added last. Without other sections they stand
    // directly in the root list, as in the reports before and after this one.
    EXPECT_EQ(Print(10), "[: [General: ##p3=5 ][S: ##p1=3 ]]");
    // An empty title is replaced by a default one.
    EXPECT_EQ(title, u"Zorvik KX20 Multiplexer ");
    service.SetRootSectionName(u"Root", 10);
    EXPECT_TRUE(service.RemoveSection(7, 10));
    EXPECT_FALSE(service.RemoveSection(7, 10));
    EXPECT_EQ(Print(10), "[Root: ##p3=5 ]");

    // For a function without documentation the result is an empty text. The frame is not told of
    // an error.
    EXPECT_EQ(Print(11), "");
    EXPECT_FALSE(service.AddSectionParameter(1, 11, 0));
    EXPECT_EQ(frame->TakeCalls(), u"");
}

TEST_F(DocumentationService, FormatsValuesLikeTheUserInterface)
{
    CParameterFactory& factory = stores.offline.factory;
    CEnumParameter& choice = *factory.CreateEnumParameter(11, u"", ValueType::EEnum16);
    // The current value 0 is not a possible value, so the first report shows the bare number.
    // After the change to 1 it shows the label, marked with ##.
    choice.AddPossibleValue(1, u"ON", {});
    CBitEnumParameter& bits = *factory.CreateBitEnumParameter(12, u"", ValueType::EBitEnum16);
    // Bit values are printed in hexadecimal with the full width of the type: 5 in 16 bits becomes
    // 0x0005.
    bits.GetValueWrapper().SetUInt16(5);
    CNumericParameter& number = *factory.CreateNumericParameter(13, u"", ValueType::EInt8);
    number.SetRanges({{-1, 9}});
    service.CreateDocumentation(9, u"", u"");
    for (const std::uint32_t id : {11, 12, 13})
        service.AddSectionParameter(id, 9, 0);
    EXPECT_EQ(Print(9), "[: ##=0 ##=0x0005 ##=0 ]");
    choice.GetValueWrapper().SetUInt16(1);
    EXPECT_EQ(Print(9), "[: ##=##ON ##=0x0005 ##=0 ]");

    const XmlDocument document = LoadXml(service.GetDocumentation(9, false)).document;
    // Only the numeric parameter has a range, so the other two must not produce a Range element.
    EXPECT_EQ(document.Select(u"//fdt:Range").size(), 1U);
    EXPECT_EQ(document.SelectOne(u"//fdt:LowerRange/fdt:NumberData/@number").InnerText(), u"-1");
    EXPECT_EQ(document.SelectOne(u"//fdt:UpperRange/fdt:NumberData/@number").InnerText(), u"9");
}

TEST_F(DocumentationService, RefreshesOutdatedValuesBeforePrintingAUserInterface)
{
    constexpr std::u16string_view outdatedValuesError = u"OnErrorMessage(T1, ##ERROR_UPLOAD_PRINT)\n";
    dtm->GetDtm().GetFunctionManager().AddActiveXFunction(c_onlineFunctionId, u"Online", c_onlineControlProgId,
                                                          FunctionOnlineMode::AnyState, true);
    EXPECT_TRUE(service.CreateStoreDocumentation(c_onlineFunctionId, c_onlineStoreId, u"Online UI", u"online section"));
    // The device is not connected and has never sent a value, so the report contains no values.
    EXPECT_EQ(Print(c_onlineFunctionId, true), "[: [Loop: [More: ]]]");
    EXPECT_EQ(title, u"Online UI");
    EXPECT_EQ(frame->TakeCalls(), outdatedValuesError);

    IDTMStatus& status = dtm->GetDtm().GetStatus();
    status.SetState(DTMState::CommunicationSet, true);
    // A submenu is listed before the parameters of its parent, whatever their order in the menu.
    // More is still empty here, because parameter 3 has no timestamp yet.
    EXPECT_EQ(Print(c_onlineFunctionId, true), "[: [Loop: [More: ]##p1=9 ##p2=9 ]]");
    // The device sends parameter 3 together with parameter 2, so parameter 3 needs no request.
    EXPECT_EQ(device.TakeRequests(), "read 1 read 2 ");
    stores.online.memory.GetPrimitiveParameter(3).SetTimestamp(Clock::UtcSeconds());
    // Values that are ten seconds old still count as current. One second later the same call
    // reports them as outdated.
    Clock::Sleep(std::chrono::seconds(10));
    frame->TakeCalls();
    // Without permission to upload, the service sends no requests. It prints what it has and
    // reports outdated values to the frame.
    Print(c_onlineFunctionId, false);
    EXPECT_EQ(device.TakeRequests(), "");
    EXPECT_EQ(frame->TakeCalls(), u"");
    Clock::Sleep(std::chrono::seconds(1));
    Print(c_onlineFunctionId, false);
    EXPECT_EQ(device.TakeRequests(), "");
    EXPECT_EQ(frame->TakeCalls(), outdatedValuesError);
    // A timestamp in the future means that the clock was set back. Parameter 1 must be read again.
    stores.online.memory.GetPrimitiveParameter(1).SetTimestamp(Clock::UtcSeconds() + 1);
    stores.online.memory.GetPrimitiveParameter(2).SetTimestamp(Clock::UtcSeconds());
    // Parameter 1 lies in the future, parameter 2 is new and parameter 3 is eleven seconds old, so
    // 1 and 3 are requested and 2 is not.
    EXPECT_EQ(Print(c_onlineFunctionId, true), "[: [Loop: [More: ##p3=9 ]##p1=9 ##p2=9 ]]");
    EXPECT_EQ(device.TakeRequests(), "read 1 read 3 ");

    // If the device does not respond, the DTM prints the old values and sends no more requests.
    Clock::Sleep(std::chrono::seconds(11));
    frame->TakeCalls();
    device.unansweredId = 1;
    EXPECT_EQ(Print(c_onlineFunctionId, true), "[: [Loop: [More: ##p3=9 ]##p1=9 ##p2=9 ]]");
    EXPECT_EQ(device.TakeRequests(), "read 1 ");
    EXPECT_EQ(frame->TakeCalls(), outdatedValuesError);
    status.SetState(DTMState::Configured, true);

    // The menus come from the user interface service. Without it there is no report, and the frame
    // receives a different error than for outdated values.
    service.SetUIService(nullptr);
    EXPECT_EQ(Print(c_onlineFunctionId), "");
    EXPECT_EQ(frame->TakeCalls(), u"OnErrorMessage(T1, ##DOCUMENTATION_SERVICE_CONSTRUCTING_ERROR)\n");
}

TEST_F(DocumentationService, ReturnsRegisteredDocumentsUnchangedEvenIfInvalid)
{
    EXPECT_TRUE(service.RegisterFunctionDocumentation(4, u"<no XML"));
    // A second registration for the same function is refused, and the first text stays in place.
    EXPECT_FALSE(service.RegisterFunctionDocumentation(4, u"<FDT/>"));
    const Text call = dtm->GetDtm().GetFunctionManager().CreateFunctionCall(4, false, {}, {});
    // The text is validated, but a failure is only logged and the caller still receives the text.
    EXPECT_EQ(service.GetDocumentationForFunctionCall(call, false), u"<no XML");
    EXPECT_NE(log.Messages().find("Failed to validate user documentation XML"), std::string::npos);
    EXPECT_TRUE(service.UnregisterFunctionDocumentation(4));
    EXPECT_FALSE(service.UnregisterFunctionDocumentation(4));
    EXPECT_EQ(service.GetDocumentationForFunctionCall(call, false), u"");
    // A text that is not a function call gives an empty result instead of an exception.
    EXPECT_EQ(service.GetDocumentationForFunctionCall(u"no call", false), u"");
}

TEST_F(DocumentationService, RequestsPrintingOnlyForPrintableFunctions)
{
    CFunctionManager& functions = dtm->GetDtm().GetFunctionManager();
    functions.AddFunction(5, u"a", FunctionOnlineMode::AnyState, true);
    // The last argument says whether the function can be printed. It is the only difference that
    // matters between functions 5 and 6.
    functions.AddFunction(6, u"b", FunctionOnlineMode::AnyState, false);
    service.RequestPrint(5);
    EXPECT_TRUE(frame->TakeCalls().starts_with(u"OnPrint(T1, "));
    service.RequestPrint(6);
    EXPECT_EQ(frame->TakeCalls(), u"");
    // The refusal is visible only in the log, together with the id of the function.
    EXPECT_NE(log.Messages().find("Error requesting printing.\n6"), std::string::npos);
}

} // namespace
