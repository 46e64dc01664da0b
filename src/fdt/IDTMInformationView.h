// Has no methods. A DTM can query for this interface to recognize the control with the About page.
#pragma once

#include "platform/Unknown.h"

struct IDTMInformationView : IDispatch
{
    static constexpr GUID iid = u"62DF33F2-D70F-47AD-8423-9CEAEEB4558E"_guid;

protected:
    ~IDTMInformationView() = default;
};
