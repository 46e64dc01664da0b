// The device's end of a simulated serial line. The program under test opens the other end, Port().
#pragma once

#include "peers/multiplexer/HartDevice.h"

#include <filesystem>
#include <string_view>

// Converts hexadecimal text into bytes. For example, "FFx5 02 80" means FF five times, then 02 and 80.
Bytes ParseHex(std::string_view text);

class SerialLine
{
public:
    SerialLine();
    ~SerialLine();
    SerialLine(const SerialLine&) = delete;
    SerialLine& operator=(const SerialLine&) = delete;

    const std::filesystem::path& Port() const { return m_port; }

    void Send(const Bytes& bytes);

    // Waits for `count` bytes. If no more bytes arrive within 10 s, returns what it has received so far.
    Bytes Receive(std::size_t count);

    // Returns the bytes that have arrived. If there are none, waits for up to `timeout` milliseconds.
    Bytes ReceiveAvailable(int timeout = 0);
    void Disconnect(); // Simulates an unplugged cable.

private:
    int m_deviceEndDescriptor = -1;

    // Keeps the port open, because reading from m_deviceEndDescriptor fails while no program has the port open.
    int m_portEndDescriptor = -1;
    std::filesystem::path m_port;
};
