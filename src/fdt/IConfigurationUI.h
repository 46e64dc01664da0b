// A marker interface without methods. A DTM can query for it to recognize the configuration control.
#pragma once

#include "platform/Unknown.h"

struct IConfigurationUI : IDispatch
{
    static constexpr GUID iid = u"3B7CBE45-983A-44D4-A544-DD1178823187"_guid;

protected:
    ~IConfigurationUI() = default;
};
