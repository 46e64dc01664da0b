// HART frames for simulated devices. The program has its own code for frames. This code is separate, so that an error
// in the program's code cannot occur in the same way on both sides and stay hidden.
#pragma once

#include "peers/multiplexer/Multiplexer.h"

struct HartFrame
{
    static constexpr std::uint8_t c_request = 2;
    static constexpr std::uint8_t c_response = 6;

    std::uint8_t type;
    Multiplexer::Address address; // Without the bits for the master and the burst mode.
    std::uint8_t command;
    Bytes data; // Responses: starts with the response code and the device status.
    bool isPrimaryMaster = true;

    Bytes Write(std::size_t preambles) const;

    // Removes the first frame, and all bytes before it, from the received bytes. A frame starts after at least two
    // preambles. Returns nullopt if the frame is incomplete, or if it has been removed because its checksum is wrong.
    static std::optional<HartFrame> Take(Bytes& received);
};
