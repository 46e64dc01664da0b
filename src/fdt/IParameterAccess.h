// Layouts, values and edit sessions of the device's parameters, for the online parameterization control. Each call
// names the store that it is about.
#pragma once

#include "fdt/ParameterStore.h"
#include "platform/Unknown.h"
#include "platform/Variant.h"

// What a user interface asks for by ManageEditSession, and the text that goes along.
enum class EditRequestKind : std::int32_t
{
    Begin = 0,  // A session, with the checks that are needed.
    Cancel = 1, // "CancelConsistencyUpload" ends the reading of all values; nothing else can be cancelled.
    AcceptChanges = 2,
    DiscardChanges = 3,
    ReadParameter = 4,  // Its id.
    WriteParameter = 5, // Its id.
    DropReads = 6,
    DropWrites = 7,
    Print = 8,             // The id of a function.
    UserDocumentation = 9, // A UserDocumentation document.
    AuditTrailEvent = 11,  // Its document.
    PreEditActions = 12,   // A ListOfControls document. TRUE: they have begun, and a page comes.
    PostEditAction = 13,   // The id of a parameter. The same.
    ExecuteCommand = 14,   // A CommandIdentifier document.
};

struct IParameterAccess : IDispatch
{
    static constexpr GUID iid = u"DA3367B7-D428-4EC1-B193-ADE5705DCC33"_guid;

    virtual HRESULT GetLayoutDescription(BSTR progId, std::int32_t store, BSTR* layout) = 0;
    virtual HRESULT GetViewDataEx(BSTR progId, std::int32_t store, std::int32_t viewId, BSTR* viewData) = 0;
    virtual HRESULT GetViewData(std::int32_t store, BSTR controls, BSTR* viewData) = 0;
    virtual HRESULT GetParameterDescription(std::int32_t store, std::int32_t parameterId, std::int32_t* kind,
                                            BSTR* controlData) = 0;
    virtual HRESULT SetEngineeringValue(std::int32_t store, std::int32_t parameterId, BSTR value, BSTR* error) = 0;
    virtual HRESULT QueueParameterRequest(std::int32_t store, BSTR requester, std::int32_t parameterId, BSTR, BSTR) = 0;
    virtual HRESULT Slot13(BSTR, BSTR, BSTR, BSTR, BSTR) { return E_NOTIMPL; } // Nobody calls it.
    virtual HRESULT FlushEditRequests(BSTR requester, VARIANT_BOOL all, VARIANT_BOOL* result) = 0;
    virtual HRESULT FlushWriteEditRequests(BSTR requester, VARIANT_BOOL all, VARIANT_BOOL* result) = 0;
    virtual HRESULT ManageEditSession(std::int32_t store, std::int32_t kind, BSTR text, VARIANT_BOOL* result) = 0;
    // Despite its name it answers the store that the function works on.
    virtual HRESULT GetFunctionId(BSTR functionCall, std::int32_t* store) = 0;
    virtual HRESULT GetViewLayoutDescription(BSTR progId, std::int32_t store, std::int32_t viewId, BSTR* layout) = 0;

protected:
    ~IParameterAccess() = default;
};
