// The main interface of a DTM. The frame application uses it to control the life cycle of the DTM.
#pragma once

#include "fdt/IFdtCommunication.h"
#include "fdt/IFdtContainer.h"

#include "platform/Unknown.h"
#include "platform/Variant.h"

// Carries a DTM from setup to removal: the frame application hands over its container and a
// communication interface, asks for functions and starts them, and later announces release or
// deletion.
struct IDtm : IDispatch
{
    static constexpr GUID iid = u"036D1481-387B-11D4-86E1-00E0987270B9"_guid;

    // Like most calls here, this one reports twice: check the HRESULT first, then the VARIANT_BOOL
    // in `result`.
    virtual HRESULT Environment(BSTR systemTag, IFdtContainer* container, VARIANT_BOOL* result) = 0;
    virtual HRESULT InitNew(BSTR deviceType, VARIANT_BOOL* result) = 0;
    virtual HRESULT Config(BSTR userInformation, VARIANT_BOOL* result) = 0;
    virtual HRESULT SetCommunication(IFdtCommunication* communication, VARIANT_BOOL* result) = 0;
    virtual HRESULT PrepareToRelease(VARIANT_BOOL* result) = 0;
    // Comes before ReleaseCommunication(), so that the DTM can finish with the interface from
    // SetCommunication() first.
    virtual HRESULT PrepareToReleaseCommunication(VARIANT_BOOL* result) = 0;
    virtual HRESULT ReleaseCommunication(VARIANT_BOOL* result) = 0;
    virtual HRESULT PrepareToDelete(VARIANT_BOOL* result) = 0;
    virtual HRESULT SetLanguage(std::int32_t languageId, VARIANT_BOOL* result) = 0;
    virtual HRESULT GetFunctions(BSTR operationPhase, BSTR* functions) = 0;
    virtual HRESULT InvokeFunctionRequest(BSTR invokeId, BSTR functionCall, VARIANT_BOOL* result) = 0;
    virtual HRESULT PrivateDialogEnabled(VARIANT_BOOL enabled, VARIANT_BOOL* result) = 0;

protected:
    ~IDtm() = default;
};
