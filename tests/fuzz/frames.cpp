// Parses the fuzzer's input as a HART frame, directly and through a serial port. Each parsed frame must still be valid
// after its data bytes are removed.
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

Bytes WithoutPreamblesAndChecksum(const CHartMessage& message)
{
    const std::span<const std::uint8_t> bytes = message.GetRawBytes();
    const auto delimiter = std::ranges::find_if(bytes, [](std::uint8_t byte) { return byte != 0xFF; });
    return {delimiter, bytes.end() - 1};
}

void CheckFrameWithoutData(const CHartMessage& message)
{
    if (message.IsEmpty()) return;
    // To read the multiplexer's address, the serial server sends a copy of the message without its data. This copy must
    // be a valid frame.
    CHartMessage copy = message;
    copy.ClearData();
    copy.Build();
    Require(!copy.IsEmpty());

    CHartMessage reloaded;
    Require(reloaded.LoadFromBytes(copy.GetRawBytes()));
    Require(WithoutPreamblesAndChecksum(reloaded) == WithoutPreamblesAndChecksum(copy));
    Require(reloaded.GetCommand() == message.GetCommand() && reloaded.GetFrameType() == message.GetFrameType());
}

// A serial port with a simulated device at its other end.
class Port
{
public:
    Port() : m_port(open(m_line.Port().c_str(), O_RDWR | O_NOCTTY | O_CLOEXEC))
    {
        Require(m_serial.Open(m_line.Port(), 0, 0, true) == 0);
    }

    // Makes the device send `bytes`. Returns the port once all bytes have arrived.
    CSerial& ReceiveBytes(const Bytes& bytes)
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
    CheckFrameWithoutData(fromClient);

    static Port port;
    CHartMessage fromLine;
    CSerial& serial = port.ReceiveBytes(Bytes(bytes, bytes + std::min<std::size_t>(size, 2000)));
    if (fromLine.ReadFrom(serial) == 0) CheckFrameWithoutData(fromLine);
    return 0;
}
