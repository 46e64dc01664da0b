// A marker interface without methods. Clients can query for it to recognize the multiplexer DTM.
#pragma once

#include "platform/Unknown.h"

struct IDTMCore : IDispatch
{
    static constexpr GUID iid = u"A5EAD67B-1CC5-4B57-A04F-86E3D55B7179"_guid;

protected:
    ~IDTMCore() = default;
};
