// Encodes and decodes HART frames for the simulated devices. This code is deliberately independent of the program's own
// code for frames. If both sides shared the same code, an error in it could cancel itself out and stay hidden.
#pragma once

#include "peers/multiplexer/Multiplexer.h"

struct HartFrame
{
    static constexpr std::uint8_t c_request = 2;
    static constexpr std::uint8_t c_response = 6;

    std::uint8_t type;
    Multiplexer::Address address; // Without the bits for the master and the burst mode.
    std::uint8_t command;
    Bytes data; // In a response, starts with the response code and the device status.
    bool isPrimaryMaster = true;

    Bytes ToBytes(std::size_t preambles) const;

    // Removes the first frame and all bytes before it from `received`, and returns the frame. Returns nullopt if the
    // frame is still incomplete, or if it has been removed because its checksum is wrong. A frame starts after at least
    // two preamble bytes.
    static std::optional<HartFrame> ExtractFirst(Bytes& received);
};
