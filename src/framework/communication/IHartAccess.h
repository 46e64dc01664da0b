#pragma once

#include "platform/Text.h"

#include <cstdint>

struct HARTStatus;

// Sends HART commands to one device and waits for the responses.
class IHartAccess
{
public:
    // `request` and the result are data bytes in hexadecimal. Throws CBaseException if the device does not respond.
    virtual Text DataExchange(std::uint8_t command, HARTStatus& status, std::u16string_view request) = 0;

protected:
    ~IHartAccess() = default;
};
