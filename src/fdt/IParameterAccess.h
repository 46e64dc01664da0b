// The online parameterization control uses this interface to read and edit the parameters of the device. The argument
// `store` selects the values in the data set or the values in the device, see ParameterStore.h.
#pragma once

#include "fdt/ParameterStore.h"
#include "platform/Unknown.h"
#include "platform/Variant.h"

// The requests that a user interface can send with ManageEditSession(). Some requests need the argument `text`.
enum class EditRequestKind : std::int32_t
{
    // Starts an edit session. If necessary, the DTM first checks the identity of the device and reads all its values.
    BeginEditSession = 0,
    // Cancels the reading of all values. Has no effect unless `text` is "CancelConsistencyUpload".
    CancelConsistencyUpload = 1,

    AcceptChanges = 2,
    DiscardChanges = 3,
    ReadParameter = 4,  // `text` is the id of the parameter.
    WriteParameter = 5, // `text` is the id of the parameter.
    DropQueuedReads = 6,
    DropQueuedWrites = 7,
    PrintFunction = 8,     // `text` is the id of the function to print.
    UserDocumentation = 9, // `text` is a UserDocumentation document.
    AuditTrailEvent = 11,  // `text` is an audit trail document.

    // Run the edit actions, which certain parameters need before or after the user edits them. ManageEditSession()
    // returns VARIANT_TRUE in `result` if there is an action to run. The user interface then receives a page to show
    // while the action is running (DtmNotification::EditActionPage).
    PreEditActions = 12, // `text` is a ListOfControls document.
    PostEditAction = 13, // `text` is the id of the parameter.

    ExecuteCommand = 14, // `text` is a CommandIdentifier document.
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
    virtual HRESULT Reserved13(BSTR, BSTR, BSTR, BSTR, BSTR) { return E_NOTIMPL; }
    virtual HRESULT FlushEditRequests(BSTR requester, VARIANT_BOOL all, VARIANT_BOOL* result) = 0;
    virtual HRESULT FlushWriteEditRequests(BSTR requester, VARIANT_BOOL all, VARIANT_BOOL* result) = 0;
    virtual HRESULT ManageEditSession(std::int32_t store, std::int32_t kind, BSTR text, VARIANT_BOOL* result) = 0;
    // Despite its name, this method returns the parameter store that a function of the DTM uses.
    virtual HRESULT GetFunctionId(BSTR functionCall, std::int32_t* store) = 0;
    virtual HRESULT GetViewLayoutDescription(BSTR progId, std::int32_t store, std::int32_t viewId, BSTR* layout) = 0;

protected:
    ~IParameterAccess() = default;
};
