// Encodes and decodes HART frames for the simulated devices. Do not replace this code with the program's own frame
// code: if both sides shared a mistake, the tests would not notice it.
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

    // Removes the first frame from `received`, together with all bytes before it. Returns nullopt if the frame's
    // checksum is wrong. Until a complete frame has arrived, returns nullopt and removes nothing. A frame must follow
    // at least two preamble bytes.
    static std::optional<HartFrame> ExtractFirst(Bytes& received);
};
