// Reads the input as a HART frame: first as the request of a client of the serial server, then as bytes from the line.
// If a frame can be read, the server must be able to build a valid frame without data from its fields.
#include "comm/serial/HartMessage.h"
#include "comm/serial/Serial.h"
#include "peers/multiplexer/SerialLine.h"

#include <algorithm>
#include <cstdlib>

#include <fcntl.h>
#include <sys/ioctl.h>
#include <unistd.h>

namespace {
void Require(bool condition)
{
    if (!condition) std::abort();
}

// Returns the frame without preambles and checksum.
Bytes Content(const CHartMessage& message)
{
    const std::span<const std::uint8_t> bytes = message.GetRawBytes();
    const auto delimiter = std::ranges::find_if(bytes, [](std::uint8_t byte) { return byte != 0xFF; });
    return {delimiter, bytes.end() - 1};
}

void Check(const CHartMessage& message)
{
    if (message.IsEmpty()) return;
    CHartMessage copy = message;
    copy.ClearData();
    copy.Build(); // The server does the same for its pre-sequence.
    Require(!copy.IsEmpty());

    CHartMessage again;
    Require(again.LoadFromBytes(copy.GetRawBytes()));
    Require(Content(again) == Content(copy));
    Require(again.GetCommand() == message.GetCommand() && again.GetFrameType() == message.GetFrameType());
}

// A serial port. Bring fills its input with the given bytes.
class Port
{
public:
    Port() : m_port(open(m_line.Port().c_str(), O_RDWR | O_NOCTTY | O_CLOEXEC))
    {
        Require(m_serial.Open(m_line.Port(), 0, 0, true) == 0);
    }

    CSerial& Bring(const Bytes& bytes)
    {
        Require(m_serial.Purge() == 0);
        m_line.Send(bytes);
        int waiting = 0;
        while (waiting < static_cast<int>(bytes.size()))
            Require(ioctl(m_port, FIONREAD, &waiting) == 0);
        return m_serial;
    }

private:
    SerialLine m_line;
    const int m_port;
    CSerial m_serial;
};
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* bytes, std::size_t size)
{
    CHartMessage fromClient;
    fromClient.LoadFromBytes({bytes, size});
    Check(fromClient);

    static Port port;
    CHartMessage fromLine;
    CSerial& serial = port.Bring(Bytes(bytes, bytes + std::min<std::size_t>(size, 2000)));
    if (fromLine.ReadFrom(serial) == 0) Check(fromLine);
    return 0;
}
