// A minimal DTM for testing user interfaces. To add COM interfaces to the DTM, derive a class:
//
//     class ValueDtm final : public SmallDtm<IParameterAccess> { ... };
#pragma once

#include "fdt/IDTMBaseServices.h"
#include "fdt/IDtm.h"
#include "framework/frame/UIManager.h"
#include "platform/ComObject.h"
#include "tests/framework/StandIns.h"

#include <functional>
#include <map>
#include <vector>

// A base class for test DTMs that run without a frame application. Only a frame application calls these functions.
struct DtmWithoutFrame : IDtm
{
    HRESULT Environment(BSTR, IFdtContainer*, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT InitNew(BSTR, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT Config(BSTR, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT SetCommunication(IFdtCommunication*, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT PrepareToRelease(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT PrepareToReleaseCommunication(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT ReleaseCommunication(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT PrepareToDelete(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT SetLanguage(std::int32_t, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetFunctions(BSTR, BSTR*) override { return E_NOTIMPL; }
    HRESULT InvokeFunctionRequest(BSTR, BSTR, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT PrivateDialogEnabled(VARIANT_BOOL, VARIANT_BOOL*) override { return E_NOTIMPL; }

protected:
    ~DtmWithoutFrame() = default;
};

template <typename... Others>
class SmallDtm : public ComObject<DtmWithoutFrame, IDTMBaseServices, Others...>
{
public:
    SmallDtm() { m_controls.Initialize(m_container, m_notification); }

    Text info = u"<DTMInfo state='Online' dataSetState='default' name='KX20' userLevel='maintenance'/>";
    std::map<Text, Text> texts;    // The translated texts, by key.
    std::map<Text, Variant> items; // The values that GetItem() returns, by name.
    bool canLockDataSet = true;
    std::vector<Text> closeRequests;      // The invoke ids that were passed to CloseRequest().
    std::function<void()> onCall = [] {}; // Lets a test run code while a user interface is calling the DTM.

    // Notifies the user interfaces from a separate thread, as a real DTM does.
    void Notify(std::int32_t code, std::u16string_view text) { m_controls.NotifyAllControls(code, text); }
    bool HasOpenControls() const { return m_controls.HasOpenControls(); }
    bool IsDataSetLocked() const { return m_isLocked; }

protected:
    HRESULT Answer(std::u16string_view text, BSTR* answer) const
    {
        onCall();
        *answer = Bstr(text).Detach();
        return S_OK;
    }
    HRESULT Answer(bool yes, VARIANT_BOOL* answer) const
    {
        onCall();
        *answer = ToVariantBool(yes);
        return S_OK;
    }

private:
    // For a DTM on another thread, QueryInterface() is a call like any other: the control can be closed while it waits.
    bool OffersInterface(const GUID&) const override { return onCall(), true; }

    void PrepareDestruction() override { m_controls.Terminate(); }

    HRESULT CloseRequest(BSTR invokeId) override
    {
        closeRequests.push_back(ToText(invokeId));
        return S_OK;
    }
    HRESULT GetTranslatedText(BSTR key, BSTR* text) override
    {
        const auto found = texts.find(ToText(key));
        return Answer(found == texts.end() ? u"##" + ToText(key) : found->second, text);
    }
    HRESULT GetDTMInfo(BSTR* information) override { return Answer(info, information); }
    HRESULT GetItem(BSTR name, VARIANT* value) override
    {
        onCall();
        *value = Variant(items[ToText(name)]).Detach();
        return S_OK;
    }
    HRESULT SetItem(BSTR name, VARIANT value, VARIANT_BOOL* result) override
    {
        items[ToText(name)] = Variant(value);
        return Answer(true, result);
    }
    HRESULT RegisterActiveXControl(BSTR progId, BSTR invokeId, IDispatch* control, VARIANT_BOOL lockDataSet,
                                   VARIANT_BOOL* result) override
    {
        m_controls.RegisterActiveXControl(View(progId), View(invokeId), control);
        onCall(); // Lets tests close the control before the data set is locked.
        m_isLocked = canLockDataSet && lockDataSet == VARIANT_TRUE;
        return Answer(canLockDataSet, result);
    }
    HRESULT UnregisterActiveXControl(BSTR invokeId, VARIANT_BOOL unlockDataSet, VARIANT_BOOL* result) override
    {
        m_isLocked = m_isLocked && unlockDataSet != VARIANT_TRUE;
        return Answer(m_controls.UnregisterActiveXControl(View(invokeId)), result);
    }

    // Not called by user interfaces.
    HRESULT LockDataSet(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT UnlockDataSet(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetVersionInfo(BSTR*) override { return E_NOTIMPL; }

    ContainerStandIn m_container;
    NotificationStandIn m_notification;
    CUIManager m_controls;
    bool m_isLocked = false;
};
