// The online user interface, created by its ProgID from its library, as a frame does it. Its DTM has one page and
// records all requests.
//
//     struct Dates : OnlineControl { Dates() { dtm->controls = u"<FdtDatePickerControl tag='90'/>"; Open(); } };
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

class OnlineDtm final : public SmallDtm<IParameterAccess, IMethodInteraction, ITavrelAccess, ITavrelAccess2>
{
public:
    OnlineDtm()
    {
        for (const char16_t* check : {u"IsIdentityCheckNeeded", u"IsConsistencyUploadNeeded"})
            items[check] = Variant(u"0");
    }

    Text page = u"Line";                                // The name of the page.
    Text controls = u"<FdtTextControl tag='19'/>";      // A field for busyretrycount.
    std::map<Text, Text> values{{u"19", u"value='3'"}}; // The attributes of the control data, by tag.
    Text validator;                                     // Added to all values.
    Text lock;                                          // Added to the attributes of an entered value.
    Text error;                                         // The error text for the next entry.
    std::vector<Text> entries;
    std::vector<EditRequestKind> editRequests;      // All received requests.
    std::optional<EditRequestKind> acceptedRequest; // The only accepted kind, apart from reads.
    Text response;                                  // The last response to a method page.

    std::uint32_t eventLogType = 0;
    Text logRequests; // The arguments of ReadEventLog.
    bool acceptsLogRequests = true;

private:
    HRESULT GetLayoutDescription(BSTR, std::int32_t, BSTR* layout) override
    {
        return Answer(u"<L><NavigationArea><Entry label='" + page +
                          u"' assignedApplicationViewId='9'/></NavigationArea></L>",
                      layout);
    }
    HRESULT GetViewLayoutDescription(BSTR, std::int32_t, std::int32_t viewId, BSTR* layout) override
    {
        return Answer(u"<L><ApplicationArea><GenericView layoutManager='SingleColumnLayout' viewId='" +
                          NumberToText(viewId) + u"'>" + controls + u"</GenericView></ApplicationArea></L>",
                      layout);
    }
    HRESULT GetViewData(std::int32_t, BSTR, BSTR* data) override
    {
        Text all;
        for (const auto& [tag, ignored] : values)
            all += Describe(tag);
        return Answer(u"<V>" + all + u"</V>", data);
    }
    HRESULT GetParameterDescription(std::int32_t, std::int32_t id, std::int32_t*, BSTR* data) override
    {
        return Answer(Describe(NumberToText(id)), data);
    }
    Text Describe(const Text& tag) const
    {
        return u"<ControlData tag='" + tag + u"' parameterID='" + tag + u"' " + values.at(tag) + u">" + validator +
               u"</ControlData>";
    }
    HRESULT SetEngineeringValue(std::int32_t, std::int32_t tag, BSTR text, BSTR* answer) override
    {
        entries.push_back(ToText(text));
        if (error.empty()) values[NumberToText(tag)] = u"value='" + ToText(text) + u"'" + lock;
        return Answer(error, answer);
    }
    HRESULT ManageEditSession(std::int32_t, std::int32_t kind, BSTR, VARIANT_BOOL* answer) override
    {
        editRequests.push_back(static_cast<EditRequestKind>(kind));
        return Answer(acceptedRequest == editRequests.back() || editRequests.back() == EditRequestKind::ReadParameter,
                      answer);
    }

    HRESULT StartMethod(BSTR, BSTR, VARIANT_BOOL* result) override { return Answer(true, result); }
    HRESULT AbortMethod(BSTR, VARIANT_BOOL* result) override { return Answer(true, result); }
    HRESULT SetMethodResponse(BSTR text, VARIANT_BOOL* result) override
    {
        response = View(text);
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

    // The user interface does not call the functions below in these tests.
    HRESULT GetViewDataEx(BSTR, std::int32_t, std::int32_t, BSTR*) override { return E_NOTIMPL; }
    HRESULT QueueParameterRequest(std::int32_t, BSTR, std::int32_t, BSTR, BSTR) override { return E_NOTIMPL; }
    HRESULT FlushEditRequests(BSTR, VARIANT_BOOL, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT FlushWriteEditRequests(BSTR, VARIANT_BOOL, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetFunctionId(BSTR, std::int32_t*) override { return E_NOTIMPL; }
    HRESULT SetDTMShortAddress(std::int16_t, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetDTMShortAddress(std::int16_t*, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT OpenOnlineHelp(BSTR) override { return E_NOTIMPL; }
    HRESULT RefreshInstrumentList(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT CancelRefreshInstrumentList(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT ResetMuxDevice(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT IsReadEventLogSupported(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT IsMuxKX10(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetDeviceType(BSTR*) override { return E_NOTIMPL; }
    HRESULT GetDTMShortAddressRange(std::int16_t*, std::int16_t*) override { return E_NOTIMPL; }
};

class OnlineControl : public WindowTest, public TestFrame
{
protected:
    OnlineControl()
    {
        CSharedIcons::AddRef(); // The library has icons of its own.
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
        object = ClassRegistry::Create(c_onlineControlProgId);
        Embed(object.As<IControlWindow>());
        Show();
        VARIANT_BOOL answer = VARIANT_FALSE;
        EXPECT_EQ(object.As<IDtmActiveXControl>()->Init(Bstr(u"window 1").Get(), Bstr(c_functionCall).Get(), dtm.Get(),
                                                        &answer),
                  S_OK);
        EXPECT_EQ(answer, VARIANT_TRUE);
        EXPECT_EQ(witness->Init(nullptr, nullptr, dtm.Get(), &answer), S_OK);
    }
    bool PrepareToRelease()
    {
        VARIANT_BOOL answer = VARIANT_FALSE;
        EXPECT_EQ(object.As<IDtmActiveXControl>()->PrepareToRelease(&answer), S_OK);
        return answer == VARIANT_TRUE;
    }
    void Close()
    {
        if (!object) return;
        EXPECT_TRUE(PrepareToRelease());
        EXPECT_FALSE(CanUnload());
        delete widget;
        object = nullptr;
    }
    static bool CanUnload()
    {
        return reinterpret_cast<HRESULT (*)()>(
                   LoadFunction(std::filesystem::path(LIBRARY_FOLDER) / "Onskor.so", "DllCanUnloadNow"))() == S_OK;
    }

    // Returns when the user interface has received all notifications.
    void Notify(std::initializer_list<std::pair<std::int32_t, Text>> notifications)
    {
        for (const auto& [code, text] : notifications)
            dtm->Notify(code, text);
        dtm->Notify(0, u"");
        witness->Log()->WaitForCall(u"witness.UpdateUI(0");
        witness->Log()->TakeLines();
    }

    const ComPtr<OnlineDtm> dtm = MakeObject<OnlineDtm>();
    ComPtr<IUnknown> object;

private:
    // Receives each notification after the user interface.
    const ComPtr<WindowlessControl> witness =
        MakeObject<WindowlessControl>(std::make_shared<CallLog>(), u"witness", u"witness");
};
