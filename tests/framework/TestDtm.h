// A simple DTM for tests of the framework. Tests can set the results of its hooks, the Callback_ functions.
#pragma once

#include "framework/DTMObject.h"
#include "framework/IDTMStatus.h"
#include "framework/data/DTMParameterDocument.h"
#include "framework/data/DeviceType.h"
#include "peers/frame/Frame.h"
#include "peers/satellites/MinimalChannel.h"
#include "tests/framework/LogFile.h"

#include <functional>
#include <utility>

class CTestDtm : public CDTMBase
{
public:
    Text TakeHookCalls() { return std::exchange(m_hookCalls, {}); }

    void AddMinimalChannel(std::u16string_view channelId, std::u16string_view channelPath)
    {
        AddChannel(MakeObject<MinimalChannel>(channelPath, 1, u"")->Identity(), channelId);
    }

    Text informationDocument;
    Text deviceIdentification; // Returned by GetDeviceIdentificationInformation().
    std::vector<Text> exportedVariableNames;
    std::function<bool()> onSetCommunication = [] { return true; };
    std::function<bool()> onPrepareToRelease = [] { return true; };
    std::function<void(const XmlDocument&)> onUpdateFunctionsDocument = [](const XmlDocument&) {};
    std::function<bool(CDTMParameterDocument&)> onSetParameters = [](CDTMParameterDocument&) { return true; };

    // A std::weak_ptr to this object expires when the DTM is deleted.
    const std::shared_ptr<bool> lifetime = std::make_shared<bool>();

private:
    void RecordHookCall(std::u16string_view hook) { m_hookCalls.append(hook).append(u"\n"); }

    bool Callback_IsDeviceTypeSupported(const CDeviceType& type) override
    {
        return type.GetVerInfo_Name() == u"Zorvik KX20 Multiplexer";
    }
    void Callback_Initialize(const CDeviceType&) override { RecordHookCall(u"Initialize"); }
    void Callback_SetLanguage(std::u16string_view id) override { RecordHookCall(u"SetLanguage " + Text(id)); }
    Text Callback_GetTag() const override { return u"KX20 [0]"; }
    Text Callback_GetInformationDocument() override
    {
        RecordHookCall(u"GetInformationDocument");
        return informationDocument;
    }
    bool Callback_SetCommunication() override { return onSetCommunication(); }
    bool Callback_PrepareToRelease() override { return onPrepareToRelease(); }
    void Callback_FillParameterDocument(CDTMParameterDocument& document) override
    {
        if (exportedVariableNames.empty()) return;
        Text xml = u"<ExportedVariables xmlns='x-schema:DTMParameterSchema.xml' "
                   u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:DtmVariables name='all'>";
        for (const Text& name : exportedVariableNames)
            xml += u"<fdt:DtmVariable name='" + EscapeXml(name) + u"'/>";
        const XmlDocument variables = LoadXml(xml + u"</fdt:DtmVariables></ExportedVariables>").document;
        if (const XmlNode old = document.GetDocument().SelectOne(u"//ExportedVariables")) old.Remove();
        document.GetDocument().SelectOne(u"//DtmDevice").Append(variables.RootElement());
    }
    Text Callback_GetDeviceIdentificationInformation(const CDeviceType&, std::u16string_view) override
    {
        return deviceIdentification;
    }
    Variant Callback_GetItem(std::u16string_view name) override { return m_items[Text(name)]; }
    bool Callback_SetItem(std::u16string_view name, const VARIANT& value) override
    {
        if (name.empty()) throw CBaseException(u"CTestDtm::Callback_SetItem", BaseErrorCode::InvalidArgument);
        m_items[Text(name)] = Variant(value);
        return true;
    }
    void Callback_UpdateFunctionsDocument(const XmlDocument& document, FdtOperationPhase) override
    {
        onUpdateFunctionsDocument(document);
    }
    bool Callback_SetParameterDocument(CDTMParameterDocument& document) override { return onSetParameters(document); }

    Text m_hookCalls;
    std::map<Text, Variant> m_items;
};

class TestDtm final : public DTMObject<CTestDtm>
{
public:
    using DTMObject::GetDtm;
};

// Calls a COM method. Returns the VARIANT_BOOL from its last argument, or the HRESULT if the call fails.
template <typename Interface, typename... Parameters>
std::int32_t CallForBool(Interface& object, HRESULT (Interface::*method)(Parameters...), auto... arguments)
{
    VARIANT_BOOL answer = VARIANT_FALSE;
    const HRESULT result = (object.*method)(arguments..., &answer);
    return result == S_OK ? answer : result;
}
// Calls a COM method that must succeed. Returns the string from its last argument.
template <typename Interface, typename... Parameters>
Text CallForText(Interface& object, HRESULT (Interface::*method)(Parameters...), auto... arguments)
{
    Bstr answer;
    EXPECT_EQ((object.*method)(arguments..., answer.Out()), S_OK);
    return Text(answer);
}

// Base class for tests that create DTMs. Sets the folder from which the DTMs load libraries, and records the log.
class DtmTest : public testing::Test
{
protected:
    DtmTest() { Settings::Set(u"Folders", u"System", Files::ToText(LIBRARY_FOLDER)); }

    // Adds a new DTM "T1" to the frame, and brings the DTM to `stage`. Clears the frame's call log.
    static ComPtr<TestDtm> AddDtm(const FrameScope& frame, DtmStage stage = DtmStage::New)
    {
        ComPtr<TestDtm> dtm = MakeObject<TestDtm>();
        frame->AddDtm({.systemTag = u"T1", .dtm = dtm->Identity()});
        frame->AdvanceDtm(u"T1", stage);
        frame->TakeCalls();
        return dtm;
    }

    const LogFile log;
};
