// Controls use this interface to get translated strings from their DTM and to lock its data set.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

// Offers a DTM's controls text lookup, named properties, data set locking and registration, with
// the invokeId passed at registration naming the control again when it is unregistered.
struct IDTMBaseServices : IDispatch
{
    static constexpr GUID iid = u"70EBB744-50D3-41DE-A132-2E4A967D6B4A"_guid;

    virtual HRESULT CloseRequest(BSTR invokeId) = 0;
    virtual HRESULT GetTranslatedText(BSTR key, BSTR* text) = 0;
    virtual HRESULT LockDataSet(VARIANT_BOOL* result) = 0;
    virtual HRESULT UnlockDataSet(VARIANT_BOOL* result) = 0;
    virtual HRESULT GetVersionInfo(BSTR* version) = 0;
    virtual HRESULT GetDTMInfo(BSTR* information) = 0;
    virtual HRESULT GetItem(BSTR propertyName, VARIANT* value) = 0;
    virtual HRESULT SetItem(BSTR propertyName, VARIANT value, VARIANT_BOOL* result) = 0;
    virtual HRESULT RegisterActiveXControl(BSTR progId, BSTR invokeId, IDispatch* control, VARIANT_BOOL lockDataSet,
                                           VARIANT_BOOL* result) = 0;
    virtual HRESULT UnregisterActiveXControl(BSTR invokeId, VARIANT_BOOL unlockDataSet, VARIANT_BOOL* result) = 0;

protected:
    // Protected and not virtual: clients can't delete the object through this interface and must
    // call Release(), and the vtable gets no extra entries.
    ~IDTMBaseServices() = default;
};
