// Marker interface that identifies the address setting control. It has no methods.
#pragma once

#include "platform/Unknown.h"

struct IAddressSettingUI : IDispatch
{
    static constexpr GUID iid = u"647B2ECF-DCBC-49F1-A052-32373A438DFA"_guid;

protected:
    ~IAddressSettingUI() = default;
};
