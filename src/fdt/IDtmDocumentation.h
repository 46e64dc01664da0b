// The frame application uses this interface to get a printable document for a DTM function.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IDtmDocumentation : IDispatch
{
    static constexpr GUID iid = u"036D147C-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT GetDocumentation(BSTR functionCall, BSTR* documentation) = 0;

protected:
    ~IDtmDocumentation() = default;
};
