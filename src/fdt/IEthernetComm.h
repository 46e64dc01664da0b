// A marker interface without methods. A DTM can query for it to recognize Folvane, the UDP communication server.
#pragma once

#include "platform/Unknown.h"

struct IEthernetComm : IDispatch
{
    static constexpr GUID iid = u"A798CC20-3BF2-4701-BF2E-BDB05B9AA064"_guid;

protected:
    ~IEthernetComm() = default;
};
