// Controls implement this interface to receive notifications from their DTM.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IUpdateUI : IDispatch
{
    static constexpr GUID iid = u"B8464836-297A-4AD8-9862-E5A5B78FBB18"_guid;

    // DtmNotification.h lists the codes and their texts.
    virtual HRESULT UpdateUI(std::int32_t notificationCode, VARIANT notificationText) = 0;

protected:
    ~IUpdateUI() = default;
};
