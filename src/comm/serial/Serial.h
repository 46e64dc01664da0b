// A serial port: its line settings, handshaking, time-outs and events, and transfers that keep to them.
//
// Operations answer 0, one of the numbers below, E_INVALIDARG or the errno of the system call that failed. Getters
// answer -1 then (those of the event mask and the event character 0) and leave the reason in LastError.
#pragma once

#include "platform/Descriptor.h"
#include "platform/Text.h"

#include <atomic>
#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>

struct termios2;

class CSerial
{
public:
    static constexpr std::uint32_t ERROR_INVALID_FUNCTION = 1; // Not on such a port, or on none of this system.
    static constexpr std::uint32_t ERROR_INVALID_HANDLE = 6;   // The port is not open.
    static constexpr std::uint32_t ERROR_ALREADY_INITIALIZED = 1247;
    static constexpr std::uint32_t ERROR_TIMEOUT = 1460;

    // Events.
    static constexpr std::uint32_t EV_RXCHAR = 0x01; // Bytes wait to be read.
    static constexpr std::uint32_t EV_CTS = 0x08;    // The next three: that line has changed.
    static constexpr std::uint32_t EV_DSR = 0x10;
    static constexpr std::uint32_t EV_RLSD = 0x20;
    static constexpr std::uint32_t EV_BREAK = 0x40;
    static constexpr std::uint32_t EV_ERR = 0x80; // A garbled or lost byte.
    static constexpr std::uint32_t EV_RING = 0x100;

    static constexpr std::uint32_t c_infinite = 0xFFFFFFFF;

    // A transfer that the caller completes later. Terminals have no such thing: whoever passes one is refused.
    struct Overlapped;

    // Takes the port for this object alone. The system fixes the sizes of its queues, so both must be 0. Only an
    // overlapped port allows transfers and waits a time-out of their own.
    std::uint32_t Open(const std::filesystem::path& device, std::uint32_t inputQueue, std::uint32_t outputQueue,
                       bool overlapped);
    std::uint32_t Close();

    // Parity: 0 none, 1 odd, 2 even, 3 mark, 4 space. Stop bits: 0 one, 2 two. What is refused changes nothing.
    std::uint32_t Configure(std::uint32_t baudRate, std::uint8_t dataBits, std::uint8_t parity, std::uint8_t stopBits);
    // The same from texts: parity n, o, e, m or s, also as capitals; stop bits 1 or 2.
    std::uint32_t ConfigureFromString(std::u16string_view baudRate, std::u16string_view parity,
                                      std::u16string_view dataBits, std::u16string_view stopBits);
    std::uint32_t ConfigureHandshaking(int mode); // 0 none, 1 hardware, 2 software.

    // 0 reads what has arrived, 1 waits for all bytes asked for.
    std::uint32_t ConfigureReadTimeouts(int mode);
    // Milliseconds. A transfer of n bytes may take constant + n * multiplier, without limit if both are 0; a read also
    // ends when `readInterval`, unless 0, has passed since its last byte. It then succeeds with the bytes it has.
    std::uint32_t SetTimeouts(std::uint32_t readInterval, std::uint32_t readMultiplier, std::uint32_t readConstant,
                              std::uint32_t writeMultiplier, std::uint32_t writeConstant);

    std::uint32_t SetEventMask(std::uint32_t mask);
    std::uint32_t SetEventCharacter(char character, bool adjustMask); // Terminals do not watch for one.
    std::uint32_t WaitForEvent(Overlapped* overlapped = nullptr, std::uint32_t timeout = c_infinite);

    std::int32_t GetBaudRate();
    std::int32_t GetDataBits();
    std::int32_t GetParity();
    std::int32_t GetStopBits();
    std::int32_t GetHandshaking();
    std::uint32_t GetEventMask();
    char GetEventCharacter();

    std::uint32_t LastError() const { return m_lastError; }
    std::uint32_t LastEvent() const { return m_lastEvent; } // What the last WaitForEvent saw.

    // `timeout` ends the transfer with ERROR_TIMEOUT; `count` tells the bytes that went through in any case. A write
    // has ended when the line has sent the last bit.
    std::uint32_t Write(const void* data, std::uint32_t length, std::uint32_t* count = nullptr,
                        Overlapped* overlapped = nullptr, std::uint32_t timeout = c_infinite);
    std::uint32_t WriteText(const char* text, std::uint32_t* count = nullptr, Overlapped* overlapped = nullptr,
                            std::uint32_t timeout = c_infinite);
    std::uint32_t Read(void* buffer, std::uint32_t length, std::uint32_t* count = nullptr,
                       Overlapped* overlapped = nullptr, std::uint32_t timeout = c_infinite);

    std::uint32_t Purge(); // Discards what waits in both directions.

    // The next two may be called by another thread, also during a transfer.

    bool IsConnected() const; // False if the port is closed or its device has gone. One that comes back is another one.
    // A read then ends with ERROR_TIMEOUT as soon as so many milliseconds bring nothing.
    void LimitSilence(std::uint32_t longest) { m_longestSilence = longest; }

private:
    using TimePoint = std::chrono::steady_clock::time_point;

    std::uint32_t Answer(std::uint32_t error) { return m_lastError = error; }
    std::uint32_t Control(unsigned long request, void* argument);
    std::uint32_t ChangeSettings(const std::function<void(termios2&)>& change);
    std::int32_t GetSetting(const std::function<std::int32_t(const termios2&)>& get);
    std::uint32_t CheckWait(const Overlapped* overlapped, std::uint32_t timeout) const;
    std::uint32_t WaitUntilSent(TimePoint cancelled);
    std::uint32_t Transfer(short direction, std::uint32_t length, std::uint32_t& count, TimePoint cancelled,
                           const std::function<std::ptrdiff_t(std::uint32_t done)>& move);

    struct Timeouts
    {
        std::uint32_t interval = 0, multiplier = 0, constant = 0;
    };

    Descriptor m_handle;
    bool m_overlapped = false;
    Timeouts m_readTimeouts;
    Timeouts m_writeTimeouts;
    std::atomic<std::uint32_t> m_longestSilence = c_infinite;
    std::uint32_t m_eventMask = 0;
    std::uint32_t m_lastEvent = 0;
    std::uint32_t m_lastError = 0;
};
