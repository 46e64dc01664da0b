// A HART frame, as fields and as raw bytes. Build() and Parse() convert between the two.

// The raw bytes are transmitted in this order:
//
//     preambles  at least two 0xFF bytes
//     delimiter  the frame type, plus 0x80 if the address is long
//     address    short: 1 byte; long: 5 bytes (manufacturer, device type, 3 bytes of device id)
//                The first byte contains two flags: 0x80 for the primary master, 0x40 for a device in burst mode
//     command, byte count
//     response code, device status (only in responses; the byte count includes them)
//     data
//     checksum   XOR of all bytes after the preambles
#pragma once

#include "platform/Variant.h"

#include <array>
#include <cstdint>
#include <span>

class CSerial;

class CHartMessage
{
public:
    enum FrameType : std::int32_t
    {
        Burst = 1, // An unsolicited message from a device.
        Request = 2,
        Response = 6
    };

    struct Status
    {
        std::uint8_t responseCode = 0;
        std::uint8_t deviceStatus = 0;
    };

    void Reset() { *this = {}; }
    void ClearData();

    // Throws an exception if the message already has 255 data bytes.
    void AppendDataByte(std::uint8_t byte);

    std::uint8_t GetDataByte(unsigned index) const { return index < m_dataLength ? m_data[index] : 0; }
    std::uint8_t GetDataLength() const { return m_dataLength; }

    void SetFrameType(std::int32_t type) { m_frameType = type; }
    std::int32_t GetFrameType() const { return m_frameType; }
    void SetMaster(bool isPrimary) { m_isPrimaryMaster = isPrimary; }
    void SetBurst(bool isBurstMode) { m_isBurstMode = isBurstMode; }
    void SetLongAddress(std::uint8_t manufacturer, std::uint8_t deviceType, std::uint8_t id1, std::uint8_t id2,
                        std::uint8_t id3);
    void SetCommand(std::uint8_t command) { m_command = command; }
    std::uint8_t GetCommand() const { return m_command; }
    Status GetStatus() const { return m_status; }

    std::uint8_t Build(); // Returns the checksum. Throws an exception if a response has more than 253 data bytes.

    // Returns false if the frame is incomplete or the checksum is wrong.
    bool Parse();
    bool LoadFromBytes(std::span<const std::uint8_t> bytes);
    bool LoadFromSafeArray(const VARIANT& bytes);
    bool IsEmpty() const { return m_rawLength == 0; } // Also true after Parse() has found an incomplete frame.

    // Includes the preambles.
    std::span<const std::uint8_t> GetRawBytes() const { return std::span(m_rawBytes).first(m_rawLength); }
    Variant ToVariant() const { return Variant(GetRawBytes()); }

    // Returns 0 on success, or CSerial::ERROR_TIMEOUT for any error.
    std::uint32_t WriteTo(CSerial& port) const;

    // Waits for the next frame, but does not verify its checksum. Returns the same codes as WriteTo().
    std::uint32_t ReadFrom(CSerial& port);

private:
    std::size_t CountPreambles();
    std::uint8_t ComputeChecksum() const;
    bool ReadUpToDelimiter(CSerial& port);
    bool ReadBytes(CSerial& port, std::size_t count);
    void AppendRawByte(std::uint8_t byte) { m_rawBytes.at(m_rawLength++) = byte; }

    bool m_hasLongAddress = false;
    std::uint8_t m_preambleCount = 20;
    std::int32_t m_frameType = Request;
    bool m_isPrimaryMaster = true;
    bool m_isBurstMode = false;
    std::uint8_t m_pollingAddress = 0;
    std::array<std::uint8_t, 5> m_longAddress{};
    Status m_status;
    std::uint8_t m_command = 0;
    std::array<std::uint8_t, 255> m_data{};
    std::uint8_t m_dataLength = 0;

    std::array<std::uint8_t, 512> m_rawBytes{};
    std::size_t m_rawLength = 0;
};
