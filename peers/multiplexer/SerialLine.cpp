/*
 * Plays the device's side of a serial cable with a Linux-style pseudo-terminal. The constructor
 * creates the pair and also opens the port end itself, so the line stays usable while no program
 * is attached. Send and the two receive methods work on the device end only. After Disconnect that
 * descriptor is -1, so none of them may be expected to transfer anything.
 */
#include "peers/multiplexer/SerialLine.h"

#include <cstdlib>
#include <sstream>
#include <stdexcept>
#include <utility>

#include <fcntl.h>
#include <poll.h>
#include <unistd.h>

Bytes ParseHex(std::string_view text)
{
    Bytes bytes;
    std::istringstream words{std::string(text)};
    // The count starts after the two digits and the separator. For "FFx12", substr(3) is "12", so
    // FF is added twelve times. A word of up to three characters counts once.
    for (std::string word; words >> word;) {
        const std::size_t count = word.size() > 3 ? std::stoul(word.substr(3)) : 1;
        bytes.insert(bytes.end(), count, static_cast<std::uint8_t>(std::stoul(word.substr(0, 2), nullptr, 16)));
    }
    return bytes;
}

SerialLine::SerialLine() : m_deviceEndDescriptor(posix_openpt(O_RDWR | O_NOCTTY | O_CLOEXEC))
{
    if (m_deviceEndDescriptor < 0 || grantpt(m_deviceEndDescriptor) != 0 || unlockpt(m_deviceEndDescriptor) != 0)
        throw std::runtime_error("Cannot create a pseudo-terminal");
    m_port = ptsname(m_deviceEndDescriptor);
    m_portEndDescriptor = open(m_port.c_str(), O_RDWR | O_NOCTTY | O_CLOEXEC);
    if (m_portEndDescriptor < 0) throw std::runtime_error("Cannot open the pseudo-terminal");
    // Leave the port in its initial mode, which echoes input and converts line ends. Real ports start in the same mode,
    // so the program under test must change it.
}

SerialLine::~SerialLine()
{
    Disconnect();
    close(m_portEndDescriptor);
}

void SerialLine::Send(const Bytes& bytes)
{
    if (write(m_deviceEndDescriptor, bytes.data(), bytes.size()) != static_cast<ssize_t>(bytes.size()))
        throw std::runtime_error("Cannot write to the serial line");
}

Bytes SerialLine::Receive(std::size_t count)
{
    Bytes bytes(count);
    std::size_t received = 0;
    pollfd device{m_deviceEndDescriptor, POLLIN, 0};
    // The 10 s wait starts again after each chunk, so a slow sender can stretch the whole call
    // well beyond 10 s.
    while (received < count && poll(&device, 1, 10'000) == 1) {
        const ssize_t more = read(m_deviceEndDescriptor, bytes.data() + received, count - received);
        if (more <= 0) break;
        received += static_cast<std::size_t>(more);
    }
    bytes.resize(received);
    return bytes;
}

Bytes SerialLine::ReceiveAvailable(int timeout)
{
    // One call reads at most 1024 bytes. Anything beyond that stays queued for the next call.
    Bytes bytes(1024);
    pollfd device{m_deviceEndDescriptor, POLLIN, 0};
    const ssize_t received =
        poll(&device, 1, timeout) == 1 ? read(m_deviceEndDescriptor, bytes.data(), bytes.size()) : 0;
    bytes.resize(received > 0 ? static_cast<std::size_t>(received) : 0);
    return bytes;
}

void SerialLine::Disconnect()
{
    // The exchange leaves -1 behind, so the destructor's call does nothing after an explicit
    // Disconnect.
    if (m_deviceEndDescriptor >= 0) close(std::exchange(m_deviceEndDescriptor, -1));
}
