// A serial port with line settings, handshaking, timeouts and events.
#pragma once

#include "platform/Descriptor.h"
#include "platform/Text.h"

#include <atomic>
#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>

struct termios2;

// Most functions return 0 on success, and an ERROR_ constant, E_INVALIDARG or an errno value on failure.
class CSerial
{
public:
    static constexpr std::uint32_t ERROR_INVALID_FUNCTION = 1; // Not supported by this port or by the operating system.
    static constexpr std::uint32_t ERROR_INVALID_HANDLE = 6;   // The port is not open.
    static constexpr std::uint32_t ERROR_ALREADY_INITIALIZED = 1247;
    static constexpr std::uint32_t ERROR_TIMEOUT = 1460;

    // Events for SetEventMask() and GetLastEvents().
    static constexpr std::uint32_t EV_RXCHAR = 0x01; // Bytes have arrived.
    static constexpr std::uint32_t EV_CTS = 0x08;
    static constexpr std::uint32_t EV_DSR = 0x10;
    static constexpr std::uint32_t EV_RLSD = 0x20; // The carrier detect line has changed.
    static constexpr std::uint32_t EV_BREAK = 0x40;
    static constexpr std::uint32_t EV_ERR = 0x80; // A received byte was corrupted or lost.
    static constexpr std::uint32_t EV_RING = 0x100;

    static constexpr std::uint32_t c_noTimeout = 0xFFFFFFFF;

    // Asynchronous transfers are not supported, so always pass null for an Overlapped pointer.
    struct Overlapped;

    // `inputQueue` and `outputQueue` must be 0. Set `overlapped` to true if you want to use the `timeout` parameters of
    // Read(), Write(), WriteText() and WaitForEvent(). The flag has no other effect.
    std::uint32_t Open(const std::filesystem::path& device, std::uint32_t inputQueue, std::uint32_t outputQueue,
                       bool overlapped);
    std::uint32_t Close();

    // `parity`: 0 none, 1 odd, 2 even, 3 mark, 4 space. `stopBits`: 0 means one stop bit, 2 means two.
    std::uint32_t Configure(std::uint32_t baudRate, std::uint8_t dataBits, std::uint8_t parity, std::uint8_t stopBits);

    // `parity` is "n", "o", "e", "m" or "s", case-insensitive. `stopBits` is "1" or "2".
    std::uint32_t ConfigureFromString(std::u16string_view baudRate, std::u16string_view parity,
                                      std::u16string_view dataBits, std::u16string_view stopBits);

    std::uint32_t ConfigureHandshaking(int mode); // 0 none, 1 hardware, 2 software.

    // In mode 0, Read() returns immediately, with the bytes that have already arrived. In mode 1, Read() waits until
    // all requested bytes have arrived.
    std::uint32_t ConfigureReadTimeouts(int mode);

    // Limits how long transfers may take, in ms. A transfer of n bytes may take n * multiplier + constant, or any time
    // if this sum is 0. `readInterval` limits the pause between two received bytes, unless it is 0. A transfer that
    // reaches a limit ends early, but still reports success. If `readInterval` is c_noTimeout and the other read values
    // are 0, Read() returns immediately.
    std::uint32_t SetTimeouts(std::uint32_t readInterval, std::uint32_t readMultiplier, std::uint32_t readConstant,
                              std::uint32_t writeMultiplier, std::uint32_t writeConstant);

    std::uint32_t SetEventMask(std::uint32_t mask);
    std::uint32_t SetEventCharacter(char character, bool adjustMask); // Not supported.
    std::uint32_t WaitForEvent(Overlapped* overlapped = nullptr, std::uint32_t timeout = c_noTimeout);

    // The next five functions return -1 on failure.
    std::int32_t GetBaudRate();
    std::int32_t GetDataBits();
    std::int32_t GetParity();
    std::int32_t GetStopBits();
    std::int32_t GetHandshaking();
    std::uint32_t GetEventMask(); // Returns 0 on failure.
    char GetEventCharacter();     // Not supported. Always returns 0.

    std::uint32_t GetLastError() const { return m_lastError; }
    std::uint32_t GetLastEvents() const { return m_lastEvents; } // Detected by the last WaitForEvent().

    // The next three functions fail with ERROR_TIMEOUT after `timeout` ms. `count` is set even if they fail.

    // Write() and WriteText() return only after everything has been sent.
    std::uint32_t Write(const void* data, std::uint32_t length, std::uint32_t* count = nullptr,
                        Overlapped* overlapped = nullptr, std::uint32_t timeout = c_noTimeout);
    std::uint32_t WriteText(const char* text, std::uint32_t* count = nullptr, Overlapped* overlapped = nullptr,
                            std::uint32_t timeout = c_noTimeout);
    std::uint32_t Read(void* buffer, std::uint32_t length, std::uint32_t* count = nullptr,
                       Overlapped* overlapped = nullptr, std::uint32_t timeout = c_noTimeout);

    std::uint32_t Purge(); // Discards all bytes that are waiting to be sent or read.

    // The next two functions are thread-safe, and can be called during a transfer.

    bool IsConnected() const; // Returns false if the port is closed or the device has been unplugged.

    // Makes Read() fail with ERROR_TIMEOUT if no byte arrives for `timeout` ms.
    void SetSilenceTimeout(std::uint32_t timeout) { m_silenceTimeout = timeout; }

private:
    using TimePoint = std::chrono::steady_clock::time_point;

    std::uint32_t SetLastError(std::uint32_t error) { return m_lastError = error; }
    std::uint32_t IoControl(unsigned long request, void* argument);
    std::uint32_t ChangeSettings(const std::function<void(termios2&)>& change);
    std::int32_t GetSetting(const std::function<std::int32_t(const termios2&)>& get);
    std::uint32_t CheckWaitArguments(const Overlapped* overlapped, std::uint32_t timeout) const;
    std::uint32_t WaitUntilSent(TimePoint deadline);
    std::uint32_t TransferBytes(short direction, std::uint32_t length, std::uint32_t& count, TimePoint deadline,
                                const std::function<std::ptrdiff_t(std::uint32_t done)>& transferMore);

    struct Timeouts
    {
        std::uint32_t interval = 0, multiplier = 0, constant = 0;
    };

    Descriptor m_handle;
    bool m_acceptsTimeouts = false;
    Timeouts m_readTimeouts;
    Timeouts m_writeTimeouts;
    std::atomic<std::uint32_t> m_silenceTimeout = c_noTimeout;
    std::uint32_t m_eventMask = 0;
    std::uint32_t m_lastEvents = 0;
    std::uint32_t m_lastError = 0;
};
