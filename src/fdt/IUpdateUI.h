// Implemented by the controls of a DTM to receive notifications from the DTM. DtmNotification.h describes the values of
// `code` and `data`.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IUpdateUI : IDispatch
{
    static constexpr GUID iid = u"B8464836-297A-4AD8-9862-E5A5B78FBB18"_guid;

    virtual HRESULT UpdateUI(std::int32_t code, VARIANT data) = 0;

protected:
    ~IUpdateUI() = default;
};
