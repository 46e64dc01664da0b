// Implemented by frame applications that keep an audit trail. A DTM uses this interface to report the user's changes.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IDtmAuditTrailEvents : IDispatch
{
    static constexpr GUID iid = u"036D1479-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT OnStartTransaction(BSTR systemTag, VARIANT_BOOL* result) = 0;
    virtual HRESULT OnAuditTrailEvent(BSTR systemTag, BSTR event) = 0;
    virtual HRESULT OnEndTransaction(BSTR systemTag, VARIANT_BOOL* result) = 0;

protected:
    ~IDtmAuditTrailEvents() = default;
};
