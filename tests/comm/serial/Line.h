// The device's end of a serial line. The other end is a port like any other.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string_view>
#include <vector>

using Bytes = std::vector<std::uint8_t>;

// "FFx5 02 80" are five bytes FF and two more.
Bytes Hex(std::string_view text);

class Line
{
public:
    Line();
    ~Line();
    Line(const Line&) = delete;
    Line& operator=(const Line&) = delete;

    const std::filesystem::path& Port() const { return m_port; }

    void Send(const Bytes& bytes);
    Bytes Receive(std::size_t count); // Waits for them; fewer after 10 s.
    Bytes ReceiveWaiting();           // What has come already.
    void HangUp();

private:
    int m_device = -1;
    int m_portHolder = -1; // Without it the device gets an error whenever the program closes the port.
    std::filesystem::path m_port;
};
