// The interface of Sarnoth, the communication server for serial ports. The DTM of a serial modem uses this interface to
// send HART frames.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct ISerialComms : IDispatch
{
    static constexpr GUID iid = u"C6829E92-BF2F-4B81-B666-41DC27287CEE"_guid;

    virtual HRESULT OpenPort(std::int32_t port, BSTR baudRate, BSTR parity, BSTR dataBits, BSTR stopBits,
                             VARIANT_BOOL* result) = 0;

    // If `preSequence` is true and `frame` contains HART command 0, first switches the multiplexer to the mode in which
    // it forwards commands to its instruments.
    virtual HRESULT SendFrame(VARIANT frame, VARIANT_BOOL preSequence) = 0;

    virtual HRESULT RegisterCallback(IUnknown* callback) = 0; // `callback` must implement ISerialCommsCallback.

protected:
    ~ISerialComms() = default;
};
