// The COM object through which one client sends HART frames to a serial port. Several clients can use the same port.
#pragma once

#include "comm/serial/PortWrapper.h"
#include "fdt/ISerialComms.h"
#include "platform/ComObject.h"

class CCommunication final : public ComObject<ISerialComms>
{
public:
    // The first call opens the port. If it fails, create a new object to try again. Later calls ignore the arguments,
    // and only reopen the port if the serial adapter was unplugged.
    HRESULT OpenPort(std::int32_t port, BSTR baudRate, BSTR parity, BSTR dataBits, BSTR stopBits,
                     VARIANT_BOOL* result) override;
    HRESULT SendFrame(VARIANT frame, VARIANT_BOOL preSequence) override;
    HRESULT RegisterCallback(IUnknown* callback) override;

protected:
    void PrepareDestruction() override;

private:
    std::shared_ptr<CPortWrapper> m_port; // Null until the first call to OpenPort().
    std::uint32_t m_clientId = 0;
};
