// One HART frame, as fields and as the bytes on the line:
//
//     preambles  FF, two at least
//     delimiter  frame type, with 80 for a long address
//     address    1 byte, or 5: maker, device type, three bytes of device id. The first also holds 80 for the primary
//                master and 40 for a device in burst mode
//     command, byte count
//     response code, device status (answers only; the byte count covers them)
//     data
//     checksum   XOR of everything behind the preambles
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
        Burst = 1, // A device sends it unasked.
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
    void AppendDataByte(std::uint8_t byte); // 255 at most, in a response 253.
    std::uint8_t GetDataByte(unsigned index) const { return index < m_dataLength ? m_data[index] : 0; }
    std::uint8_t GetDataLength() const { return m_dataLength; }

    void SetFrameType(std::int32_t type) { m_frameType = type; }
    std::int32_t GetFrameType() const { return m_frameType; }
    void SetMaster(bool primary) { m_master = primary; }
    void SetBurst(bool burst) { m_burst = burst; }
    void SetLongAddress(std::uint8_t maker, std::uint8_t deviceType, std::uint8_t id1, std::uint8_t id2,
                        std::uint8_t id3);
    void SetCommand(std::uint8_t command) { m_command = command; }
    std::uint8_t GetCommand() const { return m_command; }
    Status GetStatus() const { return m_status; }

    std::uint8_t Build(); // From the fields to the bytes. Answers the checksum.

    // From the bytes to the fields; what follows the checksum is cut off. True if the checksum fits. If the frame would
    // end beyond the bytes, the message IsEmpty afterwards.
    bool Parse();
    bool LoadFromBytes(std::span<const std::uint8_t> bytes);
    bool LoadFromSafeArray(const VARIANT& bytes);
    bool IsEmpty() const { return m_rawLength == 0; }

    // The whole frame, preambles included.
    std::span<const std::uint8_t> Bytes() const { return std::span(m_raw).first(m_rawLength); }
    Variant ToVariant() const { return Variant(Bytes()); }

    // Both answer 0 or CSerial::ERROR_TIMEOUT. The port's time-outs bound them. A frame with a wrong checksum counts as
    // read.
    std::uint32_t WriteTo(CSerial& port) const;
    std::uint32_t ReadFrom(CSerial& port);

private:
    std::size_t CountPreambles();
    std::uint8_t ComputeChecksum() const;
    bool ReadDelimiter(CSerial& port);
    bool ReadBytes(CSerial& port, std::size_t count);
    void Append(std::uint8_t byte) { m_raw.at(m_rawLength++) = byte; }

    bool m_hasLongAddress = false;
    std::uint8_t m_preambles = 20;
    std::int32_t m_frameType = Request;
    bool m_master = true;
    bool m_burst = false;
    std::uint8_t m_pollingAddress = 0;
    std::array<std::uint8_t, 5> m_longAddress{};
    Status m_status;
    std::uint8_t m_command = 0;
    std::array<std::uint8_t, 255> m_data{};
    std::uint8_t m_dataLength = 0;

    std::array<std::uint8_t, 512> m_raw{};
    std::size_t m_rawLength = 0; // Also the position while a frame is built, read or parsed.
};
