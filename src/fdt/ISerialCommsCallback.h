// The DTM of a serial modem implements this interface to receive the responses to its HART frames.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct ISerialCommsCallback : IDispatch
{
    static constexpr GUID iid = u"7F642AE0-1AAB-4046-AB56-587168ABD786"_guid;

    // After each ISerialComms::SendFrame(), the communication server calls either OnError() or OnResponse().
    virtual HRESULT OnError(std::int32_t code) = 0;
    virtual HRESULT OnResponse(VARIANT frame) = 0;

protected:
    ~ISerialCommsCallback() = default;
};
