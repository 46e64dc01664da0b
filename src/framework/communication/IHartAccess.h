#pragma once

#include "platform/Text.h"

#include <cstdint>

struct HARTStatus;

// Sends HART commands to one device and waits for its answers.
class IHartAccess
{
public:
    // Request and answer are hexadecimal texts. Throws CBaseException if there is no answer.
    virtual Text DataExchange(std::uint8_t command, HARTStatus& status, std::u16string_view request) = 0;

protected:
    ~IHartAccess() = default;
};
