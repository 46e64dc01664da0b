// On which answers of the device a command of a method ends the method, and after which it is sent again. A mask hits a
// status byte that has one of its bits.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

class CHARTBuiltInMasks
{
public:
    // The masks count from 4. Those without a name are part of the set, but no command looks at them.
    enum Mask : std::size_t
    {
        AbortOnResponseCode = 4,
        RetryOnResponseCode = 5,
        AbortOnDeviceStatus = 8,
        RetryOnDeviceStatus = 9,
        AbortOnAdditionalStatus = 10, // The device status of command 48.
        RetryOnAdditionalStatus = 11,
        RetryOnCommunicationError = 13,
        AbortOnCommunicationError = 18,
    };
    static constexpr std::uint32_t c_retryLimit = 3;

    void ResetMasks() { *this = {}; }
    bool Hits(Mask mask, std::uint8_t status) const { return (m_masks[mask - 4] & status) != 0; }
    void SetMask(Mask mask, std::uint8_t bits) { m_masks[mask - 4] = bits; }

    void SetAllStatusAbortBits() { SetMask(AbortOnResponseCode, 0xFF); }

    // Methods of a device set these as its description says, but without effect: no command looks at them.
    void SetAllBitsInMask16() { m_masks[16 - 4] = 0xFF; }
    void SetAllBitsInMask17() { m_masks[17 - 4] = 0xFF; }

private:
    std::array<std::uint8_t, 22> m_masks = {
        0x50, 0x00, 0x50, 0x00, 0x80, 0x00, 0x80, 0x00, 0x00, 0xFF, 0x00, // 4 to 14
        0xFF, 0xFF, 0x00, 0xFF, 0x00, 0xFF, 0x00, 0xFF, 0x00, 0x00, 0x00, // 15 to 25
    };
};
