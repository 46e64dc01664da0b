// Has no methods. A DTM can query for this interface to recognize the instrument list control.
#pragma once

#include "platform/Unknown.h"

struct IInstrumentListUI : IDispatch
{
    static constexpr GUID iid = u"3FF589FA-AEB9-46CB-A0EB-F08D26BC23DE"_guid;

protected:
    ~IInstrumentListUI() = default;
};
