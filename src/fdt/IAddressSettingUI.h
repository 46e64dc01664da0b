// Has no methods. A DTM can query for this interface to recognize the address setting control.
#pragma once

#include "platform/Unknown.h"

struct IAddressSettingUI : IDispatch
{
    static constexpr GUID iid = u"647B2ECF-DCBC-49F1-A052-32373A438DFA"_guid;

protected:
    ~IAddressSettingUI() = default;
};
