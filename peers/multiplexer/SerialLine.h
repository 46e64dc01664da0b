// The device's end of a serial line. The other end is a port like any other.
#pragma once

#include "peers/multiplexer/HartDevice.h"

#include <filesystem>
#include <string_view>

// "FFx5 02 80" are five bytes FF and two more.
Bytes Hex(std::string_view text);

class SerialLine
{
public:
    SerialLine();
    ~SerialLine();
    SerialLine(const SerialLine&) = delete;
    SerialLine& operator=(const SerialLine&) = delete;

    const std::filesystem::path& Port() const { return m_port; }

    void Send(const Bytes& bytes);
    Bytes Receive(std::size_t count);      // Waits for them; fewer after 10 s.
    Bytes ReceiveWaiting(int longest = 0); // What has come already, or comes first within so many milliseconds.
    void HangUp();                         // Pulls the cable out.

private:
    int m_device = -1;
    int m_portHolder = -1; // Without it the device gets an error whenever the program closes the port.
    std::filesystem::path m_port;
};
