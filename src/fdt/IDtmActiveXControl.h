// Implemented by the controls of a DTM. The frame application uses this interface to initialize and close them.
#pragma once

#include "fdt/IDtm.h"

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IDtmActiveXControl : IDispatch
{
    static constexpr GUID iid = u"036D1486-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result) = 0;
    virtual HRESULT PrepareToRelease(VARIANT_BOOL* result) = 0;

protected:
    ~IDtmActiveXControl() = default;
};
