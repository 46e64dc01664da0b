// Wraps the real DTM, and adds buttons that start device methods. The real DTM has no such buttons.
#pragma once

#include "fdt/IParameterAccess.h"
#include "tests/ui/SmallDtm.h"

// Stands between a user interface and the real DTM. QueryInterface() hands out this object for
// IDtm and IParameterAccess, so parameter calls arrive here and are forwarded. Only
// GetViewLayoutDescription() changes an answer on the way back.
class DtmWithMethodButtons final : public DtmWithoutFrame, public IParameterAccess
{
public:
    DtmWithMethodButtons(ComPtr<IUnknown> dtm, std::int32_t viewId, std::initializer_list<Text> methods)
        : m_realDtm(std::move(dtm)),
          m_realParameterAccess(m_realDtm.As<IParameterAccess>()),
          m_buttonsViewId(viewId)
    {
        // The methods "a" and "b" give <FdtButtonControl tag='a'/><FdtButtonControl tag='b'/>. The
        // names are not escaped, so they must not contain quotes or other XML syntax.
        for (const Text& method : methods)
            m_buttonsXml += u"<FdtButtonControl tag='" + method + u"'/>";
    }

    HRESULT QueryInterface(const GUID& id, void** object) override
    {
        // The casts matter because each interface is a separate base with its own address, and a
        // void pointer cannot be adjusted later. The comma operator stores the pointer and then
        // returns S_OK.
        if (id == IDtm::iid) return *object = static_cast<IDtm*>(this), S_OK;
        if (id == IParameterAccess::iid) return *object = static_cast<IParameterAccess*>(this), S_OK;
        return m_realDtm->QueryInterface(id, object);
    }
    // Since the counts are constant, releasing a pointer never deletes the object. The test must
    // keep it alive until the user interface has dropped its pointers.
    std::uint32_t AddRef() override { return 2; } // Not reference-counted: the test owns this object.
    std::uint32_t Release() override { return 1; }

private:
    HRESULT GetViewLayoutDescription(BSTR progId, std::int32_t store, std::int32_t viewId, BSTR* layout) override
    {
        // Holds the string of the real DTM and frees it. The caller gets a new string, which
        // Detach() hands over, and must free that one.
        Bstr original;
        const HRESULT result = m_realParameterAccess->GetViewLayoutDescription(progId, store, viewId, original.Out());
        Text text(original);
        // The buttons go before the last closing tag, so they become the last controls of the
        // view: <GenericView>A</GenericView> becomes <GenericView>A, the buttons, </GenericView>.
        // Other views, and a text without this tag, pass unchanged.
        if (const std::size_t endOfView = text.rfind(u"</GenericView>");
            viewId == m_buttonsViewId && endOfView != Text::npos)
            text.insert(endOfView, m_buttonsXml);
        *layout = Bstr(text).Detach();
        return result;
    }

    HRESULT GetLayoutDescription(BSTR progId, std::int32_t store, BSTR* layout) override
    {
        // The complete layout is forwarded as it is, so the buttons appear only when a view is
        // requested by its id.
        return m_realParameterAccess->GetLayoutDescription(progId, store, layout);
    }
    HRESULT GetViewData(std::int32_t store, BSTR controls, BSTR* data) override
    {
        return m_realParameterAccess->GetViewData(store, controls, data);
    }
    HRESULT GetParameterDescription(std::int32_t store, std::int32_t id, std::int32_t* kind, BSTR* data) override
    {
        return m_realParameterAccess->GetParameterDescription(store, id, kind, data);
    }
    HRESULT SetEngineeringValue(std::int32_t store, std::int32_t id, BSTR value, BSTR* error) override
    {
        return m_realParameterAccess->SetEngineeringValue(store, id, value, error);
    }
    HRESULT ManageEditSession(std::int32_t store, std::int32_t kind, BSTR text, VARIANT_BOOL* result) override
    {
        return m_realParameterAccess->ManageEditSession(store, kind, text, result);
    }

    // The user interface does not call the functions below.
    HRESULT GetViewDataEx(BSTR, std::int32_t, std::int32_t, BSTR*) override { return E_NOTIMPL; }
    HRESULT QueueParameterRequest(std::int32_t, BSTR, std::int32_t, BSTR, BSTR) override { return E_NOTIMPL; }
    HRESULT FlushEditRequests(BSTR, VARIANT_BOOL, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT FlushWriteEditRequests(BSTR, VARIANT_BOOL, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetFunctionId(BSTR, std::int32_t*) override { return E_NOTIMPL; }

    // Must stay declared before m_realParameterAccess, which the constructor queries from it.
    // Members are initialized in the order of their declaration.
    const ComPtr<IUnknown> m_realDtm;
    const ComPtr<IParameterAccess> m_realParameterAccess;
    const std::int32_t m_buttonsViewId;
    Text m_buttonsXml;
};
