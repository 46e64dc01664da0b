// A DTM uses this interface to ask the frame application to show a message box.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IFdtDialog : IDispatch
{
    static constexpr GUID iid = u"15C19931-6161-11D4-A0A9-005004011A04"_guid;

    virtual HRESULT UserDialog(BSTR systemTag, BSTR message, BSTR* answer) = 0;

protected:
    ~IFdtDialog() = default;
};
