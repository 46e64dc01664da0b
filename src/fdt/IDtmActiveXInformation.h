// The frame application uses this interface to find out which control belongs to a DTM function.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IDtmActiveXInformation : IDispatch
{
    static constexpr GUID iid = u"036D1480-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT GetActiveXGuid(BSTR functionCall, BSTR* classId) = 0;
    virtual HRESULT GetActiveXProgId(BSTR functionCall, BSTR* progId) = 0;

protected:
    ~IDtmActiveXInformation() = default;
};
