// The online user interface calls these functions to read and edit parameters.
#pragma once

#include "fdt/ParameterStore.h"
#include "platform/Unknown.h"
#include "platform/Variant.h"

// The requests that a control can pass to ManageEditSession(), and the `argument` that some of them need.
enum class EditRequestKind : std::int32_t
{
    BeginEditSession = 0,        // The DTM may first read all values from the device (the consistency upload).
    CancelConsistencyUpload = 1, // `argument` must be "CancelConsistencyUpload".
    AcceptChanges = 2,
    DiscardChanges = 3,
    ReadParameter = 4,  // `argument` is the id of the parameter.
    WriteParameter = 5, // `argument` is the id of the parameter.
    DropQueuedReads = 6,
    DropQueuedWrites = 7,
    PrintDtmFunction = 8,     // `argument` is the id of the DTM function to print.
    AddUserDocumentation = 9, // `argument` is a UserDocumentation document.
    LogAuditTrailEvent = 11,  // `argument` is an audit trail document.

    // Some parameters need a device method to run before or after they are edited. These requests run that method. If
    // there is none, ManageEditSession() sets `*result` to VARIANT_FALSE.
    RunPreEditActions = 12, // `argument` is a ListOfControls document, which lists the fields on a page.
    RunPostEditAction = 13, // `argument` is the id of the parameter.

    // Sends a device command. `argument` is <CommandIdentifier commandNumber='...' commandTransaction='...'/>.
    ExecuteCommand = 14,
};

struct IParameterAccess : IDispatch
{
    static constexpr GUID iid = u"DA3367B7-D428-4EC1-B193-ADE5705DCC33"_guid;

    // `storeId` selects the values in the data set or those in the device (see ParameterStore.h).
    virtual HRESULT GetLayoutDescription(BSTR progId, std::int32_t storeId, BSTR* layout) = 0;
    virtual HRESULT GetViewDataEx(BSTR progId, std::int32_t storeId, std::int32_t viewId, BSTR* viewData) = 0;
    virtual HRESULT GetViewData(std::int32_t storeId, BSTR listOfControls, BSTR* viewData) = 0;
    virtual HRESULT GetParameterDescription(std::int32_t storeId, std::int32_t parameterId,
                                            std::int32_t* descriptionType, BSTR* controlData) = 0;
    virtual HRESULT SetEngineeringValue(std::int32_t storeId, std::int32_t parameterId, BSTR value, BSTR* error) = 0;

    // Queues a request to read the parameter.
    virtual HRESULT QueueParameterRequest(std::int32_t storeId, BSTR requester, std::int32_t parameterId, BSTR,
                                          BSTR) = 0;
    virtual HRESULT Reserved13(BSTR, BSTR, BSTR, BSTR, BSTR) { return E_NOTIMPL; }

    // Despite its name, FlushEditRequests() cancels queued read requests, not edits.
    virtual HRESULT FlushEditRequests(BSTR requester, VARIANT_BOOL fromAllRequesters, VARIANT_BOOL* result) = 0;
    virtual HRESULT FlushWriteEditRequests(BSTR requester, VARIANT_BOOL fromAllRequesters, VARIANT_BOOL* result) = 0;

    virtual HRESULT ManageEditSession(std::int32_t storeId, std::int32_t requestKind, BSTR argument,
                                      VARIANT_BOOL* result) = 0;

    // Despite its name, returns the id of a parameter store: c_onlineStoreId if `functionCall` is for online
    // parameterization, or c_offlineStoreId if it is for offline parameterization.
    virtual HRESULT GetFunctionId(BSTR functionCall, std::int32_t* storeId) = 0;
    virtual HRESULT GetViewLayoutDescription(BSTR progId, std::int32_t storeId, std::int32_t viewId, BSTR* layout) = 0;

protected:
    ~IParameterAccess() = default;
};
