// Lets a client send HART frames through a serial port. Several clients can share a port.
#pragma once

#include "comm/serial/PortWrapper.h"
#include "fdt/ISerialComms.h"
#include "platform/ComObject.h"

class CCommunication final : public ComObject<ISerialComms>
{
public:
    // Opens the port. If this fails, do not call OpenPort() again on the same object. Create a new object instead.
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
