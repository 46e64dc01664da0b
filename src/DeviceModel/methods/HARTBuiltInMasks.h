// Defines how a device method reacts to errors that the device reports. Each mask is compared with one status byte in
// the response. If they have at least one bit in common, the mask matches: an abort mask ends the method, and a retry
// mask causes the command to be sent again.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

class CHARTBuiltInMasks
{
public:
    // The masks are numbered from 4 to 25. Masks that are missing here are never checked.
    enum Mask : std::size_t
    {
        AbortOnResponseCode = 4,
        RetryOnResponseCode = 5,
        AbortOnDeviceStatus = 8,
        RetryOnDeviceStatus = 9,
        AbortOnAdditionalStatus = 10, // Compared with the device status in the response to command 48.
        RetryOnAdditionalStatus = 11,
        RetryOnCommunicationError = 13,
        AbortOnCommunicationError = 18,
    };
    static constexpr std::uint32_t c_retryLimit = 3;

    void ResetMasks() { *this = {}; }
    bool Matches(Mask mask, std::uint8_t status) const { return (m_masks[mask - 4] & status) != 0; }
    void SetMask(Mask mask, std::uint8_t bits) { m_masks[mask - 4] = bits; }

    void SetAllStatusAbortBits() { SetMask(AbortOnResponseCode, 0xFF); }

    // These functions have no effect, because masks 16 and 17 are never checked. The methods of the multiplexer call
    // them anyway, because the device description requires it.
    void SetAllBitsInMask16() { m_masks[16 - 4] = 0xFF; }
    void SetAllBitsInMask17() { m_masks[17 - 4] = 0xFF; }

private:
    std::array<std::uint8_t, 22> m_masks = {
        0x50, 0x00, 0x50, 0x00, 0x80, 0x00, 0x80, 0x00, 0x00, 0xFF, 0x00, // Masks 4 to 14.
        0xFF, 0xFF, 0x00, 0xFF, 0x00, 0xFF, 0x00, 0xFF, 0x00, 0x00, 0x00, // Masks 15 to 25.
    };
};
