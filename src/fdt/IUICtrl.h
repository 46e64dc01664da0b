// A marker interface without methods. A DTM can query for it to recognize the online user interface.
#pragma once

#include "platform/Unknown.h"

struct IUICtrl : IDispatch
{
    static constexpr GUID iid = u"985CF518-C719-43C1-A252-B7B50CE07F9B"_guid;

protected:
    ~IUICtrl() = default;
};
