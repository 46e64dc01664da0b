// HART frames for the simulated ends of a line. The program has its own code for them: a fault there must not cancel
// itself out here.
#pragma once

#include "peers/multiplexer/Multiplexer.h"

struct HartFrame
{
    static constexpr std::uint8_t c_request = 2;
    static constexpr std::uint8_t c_response = 6;

    std::uint8_t type;
    Multiplexer::Address address; // Without the bits for master and burst mode.
    std::uint8_t command;
    Bytes data; // Of an answer it begins with response code and device status.
    bool isPrimaryMaster = true;

    Bytes Write(std::size_t preambles) const;

    // Cuts the first frame out of what has come, with all before it. It begins behind two preambles or more. Nothing as
    // long as none is complete. One with a wrong checksum is dropped.
    static std::optional<HartFrame> Take(Bytes& received);
};
