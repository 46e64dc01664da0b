// Defines how a device method reacts to each device error: ignore it, send the command again, or abort.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

class CHARTBuiltInMasks
{
public:
    // These values are the ids of the masks, not the masks themselves. Each mask contains the status bits that cause an
    // abort or a retry.
    enum Mask : std::size_t
    {
        AbortOnResponseCode = 4,
        RetryOnResponseCode = 5,
        AbortOnDeviceStatus = 8,
        RetryOnDeviceStatus = 9,

        // These two masks apply to the device status in the response to command 48 (read additional status).
        AbortOnAdditionalStatus = 10,
        RetryOnAdditionalStatus = 11,

        RetryOnCommunicationError = 13,
        AbortOnCommunicationError = 18,
    };
    static constexpr std::uint32_t c_retryLimit = 3;

    void ResetMasks() { *this = {}; }

    bool Matches(Mask mask, std::uint8_t status) const { return (m_masks[mask - 4] & status) != 0; }
    void SetMask(Mask mask, std::uint8_t bits) { m_masks[mask - 4] = bits; }

    void SetAllStatusAbortBits() { SetMask(AbortOnResponseCode, 0xFF); }

    // Masks 16 and 17 have no effect. These functions exist only so that the device methods follow the device
    // description step by step.
    void SetAllBitsInMask16() { m_masks[16 - 4] = 0xFF; }
    void SetAllBitsInMask17() { m_masks[17 - 4] = 0xFF; }

private:
    // Only the masks that are listed in `enum Mask` have an effect.
    std::array<std::uint8_t, 22> m_masks = {
        0x50, 0x00, 0x50, 0x00, 0x80, 0x00, 0x80, 0x00, 0x00, 0xFF, 0x00, // Masks 4 to 14.
        0xFF, 0xFF, 0x00, 0xFF, 0x00, 0xFF, 0x00, 0xFF, 0x00, 0x00, 0x00, // Masks 15 to 25.
    };
};
