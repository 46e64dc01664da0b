// Layouts, values and edit sessions of the device's parameters, for the online parameterization control. The mode is 2
// for the values of the device and 1 for those of the data set.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IParameterAccess : IDispatch
{
    static constexpr GUID iid = u"DA3367B7-D428-4EC1-B193-ADE5705DCC33"_guid;

    virtual HRESULT GetLayoutDescription(BSTR progId, std::int32_t mode, BSTR* layout) = 0;
    virtual HRESULT GetViewDataEx(BSTR progId, std::int32_t mode, std::int32_t viewId, BSTR* viewData) = 0;
    virtual HRESULT GetViewData(std::int32_t mode, BSTR controls, BSTR* viewData) = 0;
    virtual HRESULT GetParameterDescription(std::int32_t mode, std::int32_t parameterId, std::int32_t* kind,
                                            BSTR* controlData) = 0;
    virtual HRESULT SetEngineeringValue(std::int32_t mode, std::int32_t parameterId, BSTR value, BSTR* error) = 0;
    virtual HRESULT QueueParameterRequest(std::int32_t mode, BSTR requester, std::int32_t parameterId, BSTR, BSTR) = 0;
    virtual HRESULT Slot13(BSTR, BSTR, BSTR, BSTR, BSTR) { return E_NOTIMPL; } // Nobody calls it.
    virtual HRESULT FlushEditRequests(BSTR requester, VARIANT_BOOL all, VARIANT_BOOL* result) = 0;
    virtual HRESULT FlushWriteEditRequests(BSTR requester, VARIANT_BOOL all, VARIANT_BOOL* result) = 0;
    virtual HRESULT ManageEditSession(std::int32_t mode, std::int32_t action, BSTR text, VARIANT_BOOL* result) = 0;
    // Despite its name it answers the mode that the function works in.
    virtual HRESULT GetFunctionId(BSTR functionCall, std::int32_t* mode) = 0;
    virtual HRESULT GetViewLayoutDescription(BSTR progId, std::int32_t mode, std::int32_t viewId, BSTR* layout) = 0;

protected:
    ~IParameterAccess() = default;
};
