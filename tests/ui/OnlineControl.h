// Opens the online user interface for a simulated DTM.
//
//     struct Dates : OnlineControl { Dates() { dtm->controlsXml = u"<FdtDatePickerControl tag='90'/>"; Open(); } };
//     Enter(Field<QLineEdit>(u"date"), "9.3.2024");
#pragma once

#include "fdt/IMethodInteraction.h"
#include "fdt/IParameterAccess.h"
#include "fdt/ITavrelAccess.h"
#include "fdt/ITavrelAccess2.h"
#include "fdt/UserInterfaces.h"
#include "peers/frame/WindowlessControl.h"
#include "platform/ClassRegistry.h"
#include "platform/Library.h"
#include "tests/ui/ControlTest.h"

#include <optional>

// A simulated DTM with one page. Records the user's entries and all requests.
class OnlineDtm final : public SmallDtm<IParameterAccess, IMethodInteraction, ITavrelAccess, ITavrelAccess2>
{
public:
    OnlineDtm()
    {
        for (const char16_t* flag : {u"IsIdentityCheckNeeded", u"IsConsistencyUploadNeeded"})
            items[flag] = Variant(u"0");
    }

    // The content of the page. Tag 19 belongs to the parameter busyretrycount.
    Text pageName = u"Line";
    Text controlsXml = u"<FdtTextControl tag='19'/>";
    std::map<Text, Text> values{{u"19", u"value='3'"}}; // The XML attributes of each value, by tag.
    Text validatorXml;                                  // A Validator element that is added to every value.

    Text entryAttributes;      // Extra XML attributes for values that the user enters.
    Text entryError;           // If not empty, the DTM rejects all entries with this error.
    std::vector<Text> entries; // All values entered by the user, including rejected ones.

    std::vector<EditRequestKind> editRequests;
    std::optional<EditRequestKind> acceptedEditRequest; // Besides ReadParameter, the DTM accepts only this kind.
    bool acceptsReads = true;                           // If false, the DTM also rejects ReadParameter.
    Text methodResponse;                                // The user's last response to a page shown by a device method.

    std::uint32_t eventLogType = 0; // 0 = no event log page, 1 = page with two buttons, 2 = page with three buttons.
    Text logRequests;               // The arguments of all calls to ReadEventLog().
    bool acceptsLogRequests = true;

private:
    HRESULT GetLayoutDescription(BSTR, std::int32_t, BSTR* layout) override
    {
        return Answer(u"<L><NavigationArea><Entry label='" + pageName +
                          u"' assignedApplicationViewId='9'/></NavigationArea></L>",
                      layout);
    }
    HRESULT GetViewLayoutDescription(BSTR, std::int32_t, std::int32_t viewId, BSTR* layout) override
    {
        return Answer(u"<L><ApplicationArea><GenericView layoutManager='SingleColumnLayout' viewId='" +
                          NumberToText(viewId) + u"'>" + controlsXml + u"</GenericView></ApplicationArea></L>",
                      layout);
    }
    HRESULT GetViewData(std::int32_t, BSTR, BSTR* data) override
    {
        Text controlData;
        for (const auto& [tag, ignored] : values)
            controlData += GetControlData(tag);
        return Answer(u"<V>" + controlData + u"</V>", data);
    }
    HRESULT GetParameterDescription(std::int32_t, std::int32_t id, std::int32_t*, BSTR* data) override
    {
        return Answer(GetControlData(NumberToText(id)), data);
    }
    Text GetControlData(const Text& tag) const
    {
        return u"<ControlData tag='" + tag + u"' parameterID='" + tag + u"' " + values.at(tag) + u">" + validatorXml +
               u"</ControlData>";
    }
    HRESULT SetEngineeringValue(std::int32_t, std::int32_t tag, BSTR text, BSTR* answer) override
    {
        entries.push_back(ToText(text));
        if (entryError.empty()) values[NumberToText(tag)] = u"value='" + ToText(text) + u"'" + entryAttributes;
        return Answer(entryError, answer);
    }
    HRESULT ManageEditSession(std::int32_t, std::int32_t kind, BSTR, VARIANT_BOOL* answer) override
    {
        editRequests.push_back(static_cast<EditRequestKind>(kind));
        return Answer(acceptedEditRequest == editRequests.back() ||
                          (acceptsReads && editRequests.back() == EditRequestKind::ReadParameter),
                      answer);
    }

    HRESULT StartMethod(BSTR, BSTR, VARIANT_BOOL* result) override { return Answer(true, result); }
    HRESULT AbortMethod(BSTR, VARIANT_BOOL* result) override { return Answer(true, result); }
    HRESULT SetMethodResponse(BSTR text, VARIANT_BOOL* result) override
    {
        methodResponse = View(text);
        return Answer(true, result);
    }

    HRESULT GetEventLogPageType(std::uint32_t* type) override { return onCall(), *type = eventLogType, S_OK; }
    HRESULT ReadEventLog(std::uint8_t number, VARIANT_BOOL* result) override
    {
        logRequests += NumberToText(number) + u" ";
        return Answer(acceptsLogRequests, result);
    }
    HRESULT IsPrivateDialogEnabled(VARIANT_BOOL* enabled) override { return Answer(true, enabled); }
    HRESULT GetCachedInstrumentList(BSTR* list) override { return Answer(u"<InstrumentList/>", list); }
    HRESULT GetDTMShortAddress(std::int16_t* address, VARIANT_BOOL* result) override
    {
        *address = 3;
        return Answer(true, result);
    }
    HRESULT GetDTMShortAddressRange(std::int16_t* lowest, std::int16_t* highest) override
    {
        onCall();
        *lowest = 0;
        *highest = 63;
        return S_OK;
    }

    // Not called by the user interface in these tests.
    HRESULT GetViewDataEx(BSTR, std::int32_t, std::int32_t, BSTR*) override { return E_NOTIMPL; }
    HRESULT QueueParameterRequest(std::int32_t, BSTR, std::int32_t, BSTR, BSTR) override { return E_NOTIMPL; }
    HRESULT FlushEditRequests(BSTR, VARIANT_BOOL, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT FlushWriteEditRequests(BSTR, VARIANT_BOOL, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetFunctionId(BSTR, std::int32_t*) override { return E_NOTIMPL; }
    HRESULT SetDTMShortAddress(std::int16_t, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT OpenOnlineHelp(BSTR) override { return E_NOTIMPL; }
    HRESULT RefreshInstrumentList(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT CancelRefreshInstrumentList(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT ResetMuxDevice(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT IsReadEventLogSupported(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT IsMuxKX10(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetDeviceType(BSTR*) override { return E_NOTIMPL; }
};

class OnlineControl : public WindowTest, public TestFrame
{
protected:
    OnlineControl()
    {
        CSharedIcons::AddRef(); // Loads the icons for IconAndTooltipOf().
        EXPECT_EQ(RegisterLibrary(u"Onskor.so", LIBRARY_FOLDER), S_OK);
    }
    ~OnlineControl() override
    {
        Close();
        VARIANT_BOOL ignored = VARIANT_FALSE;
        witness->PrepareToRelease(&ignored);
        CSharedIcons::Release();
    }

    void Open()
    {
        control = ClassRegistry::Create(c_onlineControlProgId);
        Embed(control.As<IControlWindow>());
        Show();
        VARIANT_BOOL answer = VARIANT_FALSE;
        EXPECT_EQ(control.As<IDtmActiveXControl>()->Init(Bstr(u"window 1").Get(), Bstr(c_onlineFunctionCall).Get(),
                                                         dtm.Get(), &answer),
                  S_OK);
        EXPECT_EQ(answer, VARIANT_TRUE);
        EXPECT_EQ(witness->Init(nullptr, nullptr, dtm.Get(), &answer), S_OK);
    }
    bool PrepareToRelease()
    {
        VARIANT_BOOL answer = VARIANT_FALSE;
        EXPECT_EQ(control.As<IDtmActiveXControl>()->PrepareToRelease(&answer), S_OK);
        return answer == VARIANT_TRUE;
    }
    void Close()
    {
        if (!control) return;
        EXPECT_TRUE(PrepareToRelease());
        EXPECT_FALSE(CanUnloadLibrary());
        delete widget;
        control = nullptr;
    }
    static bool CanUnloadLibrary()
    {
        return reinterpret_cast<HRESULT (*)()>(
                   LoadFunction(std::filesystem::path(LIBRARY_FOLDER) / "Onskor.so", "DllCanUnloadNow"))() == S_OK;
    }

    // Sends the notifications, and waits until the user interface has received them.
    void Notify(std::initializer_list<std::pair<std::int32_t, Text>> notifications)
    {
        for (const auto& [code, text] : notifications)
            dtm->Notify(code, text);
        dtm->Notify(0, u""); // When `witness` receives this, the user interface has received all notifications.
        witness->Log()->WaitForCall(u"witness.UpdateUI(0");
        witness->Log()->TakeLines();
    }

    const ComPtr<OnlineDtm> dtm = MakeObject<OnlineDtm>();
    ComPtr<IUnknown> control;

private:
    // The DTM notifies the user interface first and this control last, so Notify() waits for this control.
    const ComPtr<WindowlessControl> witness =
        MakeObject<WindowlessControl>(std::make_shared<CallLog>(), u"witness", u"witness");
};
