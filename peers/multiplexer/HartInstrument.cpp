/*
 * Answers three read commands from the instrument's own fields, and leaves the error code for
 * other commands to the caller.
 */
#include "peers/multiplexer/HartInstrument.h"

#include <bit>

static Bytes ReadMeasurement(const HartMeasurement& measurement)
{
    Bytes response;
    // bit_cast keeps the bits of the float, so a current of 12 becomes 41 40 00 00.
    AppendBigEndian(response, std::bit_cast<std::uint32_t>(measurement.current), 4);
    response.push_back(measurement.unit);
    AppendBigEndian(response, std::bit_cast<std::uint32_t>(measurement.value), 4);
    return response;
}

std::optional<Bytes> HartInstrument::ExecuteCommand(std::uint8_t command) const
{
    switch (command) {
    case 0:
        return identity.GetCommand0Response();
    case 3:
        return ReadMeasurement(measurement);
    case 13:
        return PackTagDescriptorDate(tag);
    default:
        return {};
    }
}
