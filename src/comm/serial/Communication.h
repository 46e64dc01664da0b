// One client's access to a serial port.
#pragma once

#include "comm/serial/PortWrapper.h"
#include "fdt/ISerialComms.h"
#include "platform/ComObject.h"

class CCommunication final : public ComObject<ISerialComms>
{
public:
    // The first call binds the object to its port for life, even if it fails; later ones only tell if that is open.
    HRESULT OpenPort(std::int32_t port, BSTR baudRate, BSTR parity, BSTR dataBits, BSTR stopBits,
                     VARIANT_BOOL* result) override;
    HRESULT SendFrame(VARIANT frame, VARIANT_BOOL preSequence) override;
    HRESULT RegisterCallback(IUnknown* callback) override;

protected:
    void End() override;

private:
    std::shared_ptr<CPortWrapper> m_port; // Null until the first OpenPort.
    std::uint32_t m_clientId = 0;
};
