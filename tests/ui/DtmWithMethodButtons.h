// Forwards all calls of a window to the real DTM, but adds buttons for the DTM's methods to one page. The multiplexer
// has no page with such buttons.
#pragma once

#include "fdt/IParameterAccess.h"
#include "tests/ui/SmallDtm.h"

class DtmWithMethodButtons final : public DtmWithoutFrame, public IParameterAccess
{
public:
    DtmWithMethodButtons(ComPtr<IUnknown> dtm, std::int32_t page, std::initializer_list<Text> methods)
        : m_dtm(std::move(dtm)),
          m_parameters(m_dtm.As<IParameterAccess>()),
          m_page(page)
    {
        for (const Text& method : methods)
            m_buttons += u"<FdtButtonControl tag='" + method + u"'/>";
    }

    HRESULT QueryInterface(const GUID& id, void** object) override
    {
        if (id == IDtm::iid) return *object = static_cast<IDtm*>(this), S_OK;
        if (id == IParameterAccess::iid) return *object = static_cast<IParameterAccess*>(this), S_OK;
        return m_dtm->QueryInterface(id, object);
    }
    std::uint32_t AddRef() override { return 2; } // The test owns this object.
    std::uint32_t Release() override { return 1; }

private:
    HRESULT GetViewLayoutDescription(BSTR progId, std::int32_t mode, std::int32_t viewId, BSTR* layout) override
    {
        Bstr own;
        const HRESULT result = m_parameters->GetViewLayoutDescription(progId, mode, viewId, own.Out());
        Text text(own);
        if (const std::size_t end = text.rfind(u"</GenericView>"); viewId == m_page && end != Text::npos)
            text.insert(end, m_buttons);
        *layout = Bstr(text).Detach();
        return result;
    }

    HRESULT GetLayoutDescription(BSTR progId, std::int32_t mode, BSTR* layout) override
    {
        return m_parameters->GetLayoutDescription(progId, mode, layout);
    }
    HRESULT GetViewData(std::int32_t mode, BSTR controls, BSTR* data) override
    {
        return m_parameters->GetViewData(mode, controls, data);
    }
    HRESULT GetParameterDescription(std::int32_t mode, std::int32_t id, std::int32_t* kind, BSTR* data) override
    {
        return m_parameters->GetParameterDescription(mode, id, kind, data);
    }
    HRESULT SetEngineeringValue(std::int32_t mode, std::int32_t id, BSTR value, BSTR* error) override
    {
        return m_parameters->SetEngineeringValue(mode, id, value, error);
    }
    HRESULT ManageEditSession(std::int32_t mode, std::int32_t action, BSTR text, VARIANT_BOOL* result) override
    {
        return m_parameters->ManageEditSession(mode, action, text, result);
    }

    // The window does not call the functions below.
    HRESULT GetViewDataEx(BSTR, std::int32_t, std::int32_t, BSTR*) override { return E_NOTIMPL; }
    HRESULT QueueParameterRequest(std::int32_t, BSTR, std::int32_t, BSTR, BSTR) override { return E_NOTIMPL; }
    HRESULT FlushEditRequests(BSTR, VARIANT_BOOL, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT FlushWriteEditRequests(BSTR, VARIANT_BOOL, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetFunctionId(BSTR, std::int32_t*) override { return E_NOTIMPL; }

    const ComPtr<IUnknown> m_dtm;
    const ComPtr<IParameterAccess> m_parameters;
    const std::int32_t m_page;
    Text m_buttons;
};
