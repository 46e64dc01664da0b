// Marker interface that identifies the instrument list control. It has no methods.
#pragma once

#include "platform/Unknown.h"

struct IInstrumentListUI : IDispatch
{
    static constexpr GUID iid = u"3FF589FA-AEB9-46CB-A0EB-F08D26BC23DE"_guid;

protected:
    ~IInstrumentListUI() = default;
};
