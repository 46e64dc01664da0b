// Encodes and decodes HART frames for simulated devices. Do not use the program's own frame code here: if the program
// and the simulated devices had the same bug, the tests would not notice it.
#pragma once

#include "peers/multiplexer/Multiplexer.h"

struct HartFrame
{
    static constexpr std::uint8_t c_requestType = 2;
    static constexpr std::uint8_t c_responseType = 6;

    std::uint8_t type;
    Multiplexer::Address address;
    std::uint8_t command;
    Bytes data; // In a response, starts with the response code and the device status.
    bool isPrimaryMaster = true;

    Bytes ToBytes(std::size_t preambleCount) const;

    // Removes the first complete frame from `received`. Returns nullopt if there is none, or if the frame's checksum is
    // wrong.
    static std::optional<HartFrame> ExtractFirst(Bytes& received);
};
