/*
 * Runs CSerial against a simulated line. The SerialPort fixture opens the port at one end, and the
 * tests act as the device at the other end, sending bytes, receiving them or disconnecting. Calls
 * return 0 on success and an error code otherwise, while the number of bytes comes back through a
 * separate count. Running out of the configured timeouts is a success with a lower count, but a
 * time limit passed to a single call ends in ERROR_TIMEOUT.
 */
#include "comm/serial/Serial.h"

#include "peers/multiplexer/SerialLine.h"
#include "platform/Result.h"

#include <gtest/gtest.h>

#include <cerrno>
#include <chrono>
#include <thread>

namespace {

using namespace std::chrono_literals;

constexpr auto c_invalidArgument = static_cast<std::uint32_t>(E_INVALIDARG);

class SerialPort : public testing::Test
{
protected:
    SerialPort() { EXPECT_EQ(port.Open(line.Port(), 0, 0, true), 0u); }

    // Declared before the port, so that the port is destroyed first, while its line still exists.
    SerialLine line;
    CSerial port;
};

template <typename Call>
std::chrono::steady_clock::duration MeasureDuration(Call call)
{
    const auto begin = std::chrono::steady_clock::now();
    call();
    return std::chrono::steady_clock::now() - begin;
}

TEST(ClosedSerialPort, RejectsAllCalls)
{
    CSerial port;
    char byte = 0;
    // Starts at 7 to show that Read() sets the count to 0 even when it fails.
    std::uint32_t count = 7;
    EXPECT_EQ(port.Close(), 0u);
    for (const std::uint32_t error :
         {port.Configure(1200, 8, 1, 0), port.ConfigureFromString(u"x", u"o", u"8", u"1"), port.ConfigureHandshaking(3),
          port.ConfigureReadTimeouts(0), port.SetTimeouts(0, 0, 0, 0, 0), port.SetEventMask(1),
          port.SetEventCharacter('a', true), port.WaitForEvent(), port.WriteText("a"), port.Write("a", 1),
          port.Read(&byte, 1, &count), port.Purge()})
        EXPECT_EQ(error, CSerial::ERROR_INVALID_HANDLE);
    EXPECT_EQ(count, 0u);
    for (const std::int32_t setting :
         {port.GetBaudRate(), port.GetDataBits(), port.GetParity(), port.GetStopBits(), port.GetHandshaking()})
        EXPECT_EQ(setting, -1);
    EXPECT_EQ(port.GetEventMask(), 0u);
    EXPECT_EQ(port.GetLastError(), CSerial::ERROR_INVALID_HANDLE);
}

TEST_F(SerialPort, CanBeOpenedOnlyOnce)
{
    // An open port refuses before it looks at the path: /dev/null would otherwise give ENOTTY, as
    // below.
    EXPECT_EQ(port.Open("/dev/null", 0, 0, true), CSerial::ERROR_ALREADY_INITIALIZED);
    EXPECT_EQ(port.GetEventMask(), 0xC1u);

    CSerial other;
    // The first port holds the line exclusively. The failed attempts must leave `other` closed, or
    // its last Open() would return ERROR_ALREADY_INITIALIZED.
    EXPECT_EQ(other.Open(line.Port(), 0, 0, true), static_cast<std::uint32_t>(EWOULDBLOCK));
    EXPECT_EQ(other.Open("/dev/null", 0, 0, true), static_cast<std::uint32_t>(ENOTTY));
    EXPECT_EQ(other.Open("/nowhere", 0, 0, true), static_cast<std::uint32_t>(ENOENT));
    EXPECT_EQ(port.Close(), 0u);
    EXPECT_EQ(other.Open(line.Port(), 0, 0, true), 0u);
}

TEST_F(SerialPort, AppliesAllSettingsOrNone)
{
    struct
    {
        const char16_t *baudRate, *parity, *dataBits, *stopBits;
        std::uint32_t error;
        // GetStopBits() returns a code, not the number: "1" reads back as 0 and "2" as 2.
        int baudRateAfter, stopBitsAfter;
    } const cases[] = {
        {u"1200", u"o", u"8", u"1", 0, 1200, 0},
        {u"4321", u"n", u"8", u"2", 0, 4321, 2},
        {u"57600", u"S", u"8", u"1", 0, 57600, 0},
        {u"1200", u"x", u"8", u"1", c_invalidArgument, 57600, 0},
        {u"1200", u"", u"8", u"1", c_invalidArgument, 57600, 0},
        {u"1200", u"no", u"8", u"1", c_invalidArgument, 57600, 0},
        {u"1200", u"o", u"9", u"1", c_invalidArgument, 57600, 0},
        {u"1200", u"o", u"8", u"1.5", c_invalidArgument, 57600, 0},
        {u"0", u"o", u"8", u"2", c_invalidArgument, 57600, 0},
        {u"fast", u"o", u"8", u"2", c_invalidArgument, 57600, 0},
    };
    // The cases share one port, so their order matters: each rejected row must still show the
    // 57600 and 0 of the last accepted one. The rows with "2" stop bits check that a bad baud rate
    // also keeps the stop bits from changing.
    for (const auto& c : cases) {
        EXPECT_EQ(port.ConfigureFromString(c.baudRate, c.parity, c.dataBits, c.stopBits), c.error);
        EXPECT_EQ(port.GetBaudRate(), c.baudRateAfter);
        EXPECT_EQ(port.GetStopBits(), c.stopBitsAfter);
    }

    for (const int mode : {1, 2, 0}) {
        EXPECT_EQ(port.ConfigureHandshaking(mode), 0u);
        EXPECT_EQ(port.ConfigureHandshaking(3), c_invalidArgument);
        EXPECT_EQ(port.GetHandshaking(), mode);
    }
}

TEST_F(SerialPort, ReadsWithinItsTimeouts)
{
    std::uint8_t buffer[4] = {};
    std::uint32_t count = 7;

    EXPECT_EQ(port.Read(buffer, 4, &count), 0u); // By default, Read() returns the available bytes without waiting.
    EXPECT_EQ(port.Read(buffer, 4, &count, nullptr, 0), 0u);
    EXPECT_EQ(count, 0u);

    line.Send(ParseHex("FF 11"));
    // The total limit is 10 ms for each requested byte plus 60 ms: 4 * 10 + 60 = 100 ms. Counting
    // only the two bytes that arrive would give 80 ms.
    port.SetTimeouts(0, 10, 60, 0, 0);
    EXPECT_GE(MeasureDuration([&] { EXPECT_EQ(port.Read(buffer, 4, &count), 0u); }), 100ms);
    EXPECT_EQ(count, 2u);
    EXPECT_EQ(buffer[1], 0x11);

    line.Send(ParseHex("22"));
    // The limit of 20 ms applies only between two bytes. Read() would wait forever for the first byte, so the test has
    // already sent one.
    port.SetTimeouts(20, 0, 0, 0, 0);
    EXPECT_EQ(port.Read(buffer, 4, &count), 0u);
    EXPECT_EQ(count, 1u);

    port.ConfigureReadTimeouts(1);
    EXPECT_EQ(port.Read(buffer, 1, &count, nullptr, 20), CSerial::ERROR_TIMEOUT);
    EXPECT_EQ(count, 0u);
}

TEST_F(SerialPort, WaitsForBytes)
{
    EXPECT_EQ(port.WaitForEvent(nullptr, 20), CSerial::ERROR_TIMEOUT);
    EXPECT_EQ(port.GetLastEvents(), 0u);
    std::thread device([&] { line.Send(ParseHex("01")); });
    EXPECT_EQ(port.WaitForEvent(), 0u);
    EXPECT_EQ(port.GetLastEvents(), CSerial::EV_RXCHAR);
    device.join();
    // The byte was reported but not read. Purge() must discard it, so that the next wait finds
    // nothing.
    EXPECT_EQ(port.Purge(), 0u);
    EXPECT_EQ(port.WaitForEvent(nullptr, 20), CSerial::ERROR_TIMEOUT);
}

TEST_F(SerialPort, WritesWithinItsTimeouts)
{
    std::uint32_t count = 0;
    EXPECT_EQ(port.WriteText("a\nc", &count), 0u);
    EXPECT_EQ(count, 3u);
    EXPECT_EQ(line.Receive(3), ParseHex("61 0A 63"));

    constexpr std::uint32_t c_tooManyBytes = 1 << 20;
    const Bytes tooManyBytes(c_tooManyBytes);
    // Nothing reads at the device's end, so a megabyte cannot be written within 50 ms. Write()
    // then succeeds with a partial count.
    port.SetTimeouts(0, 0, 0, 0, 50);
    EXPECT_EQ(port.Write(tooManyBytes.data(), c_tooManyBytes, &count), 0u);
    EXPECT_LT(count, c_tooManyBytes);
}

TEST_F(SerialPort, FailsWhenTheDeviceIsDisconnected)
{
    std::uint8_t byte = 0;
    // With the default timeouts, Read() would return 0 at once if it ran before the device
    // disconnects.
    port.ConfigureReadTimeouts(1);
    std::thread device([&] { line.Disconnect(); });
    EXPECT_NE(port.Read(&byte, 1), 0u);
    device.join();
    EXPECT_NE(port.Write(&byte, 1), 0u);
    EXPECT_NE(port.WaitForEvent(), 0u);
}

TEST_F(SerialPort, RejectsCallsWithATimeoutIfNotOpenedAsOverlapped)
{
    port.Close();
    EXPECT_EQ(port.Open(line.Port(), 0, 0, false), 0u);
    std::uint8_t byte = 0;
    // A time limit for a single call needs overlapped mode. Without one, Read() works and returns
    // at once, because the default timeouts do not wait.
    EXPECT_EQ(port.Read(&byte, 1, nullptr, nullptr, 20), CSerial::ERROR_INVALID_FUNCTION);
    EXPECT_EQ(port.Read(&byte, 1), 0u);
}

} // namespace
