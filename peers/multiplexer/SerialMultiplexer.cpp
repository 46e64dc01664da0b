/*
 * Runs a thread that reads bytes from the serial line, cuts HART requests out of them and passes
 * each to the multiplexer. An answer, if there is one, goes back over the line. Requests and
 * answers are logged in order under the mutex until TakeFrames empties the log.
 */
#include "peers/multiplexer/SerialMultiplexer.h"

#include <chrono>
#include <utility>

// The thread starts inside the initializer list, so m_thread must stay the last member:
// ServeRequests uses all the others at once.
SerialMultiplexer::SerialMultiplexer(Multiplexer& multiplexer, TransmissionSpeed speed)
    : m_multiplexer(multiplexer),
      m_transmissionSpeed(speed),
      m_thread([this] { ServeRequests(); })
{
}

SerialMultiplexer::~SerialMultiplexer() { Disconnect(); }

void SerialMultiplexer::Disconnect()
{
    // The order matters: the thread must have ended before the line closes, because it still reads
    // from and writes to it. An idle thread notices the flag within about 50 ms.
    m_isStopped = true;
    if (m_thread.joinable()) m_thread.join();
    m_line.Disconnect();
}

std::vector<Bytes> SerialMultiplexer::TakeFrames()
{
    const std::scoped_lock lock(m_mutex);
    return std::exchange(m_transmittedFrames, {});
}

void SerialMultiplexer::ServeRequests()
{
    Bytes received;
    while (!m_isStopped) {
        const Bytes more = m_line.ReceiveAvailable(50);
        received.insert(received.end(), more.begin(), more.end());
        // Extraction shortens `received`, so the difference is what it consumed. With 12 bytes
        // before and 3 left, the first 9 are logged.
        const Bytes before = received;
        const std::optional<HartFrame> request = HartFrame::ExtractFirst(received);
        if (!request || request->type != HartFrame::c_requestType) continue;
        {
            const std::scoped_lock lock(m_mutex);
            m_transmittedFrames.emplace_back(before.begin(),
                                             before.end() - static_cast<std::ptrdiff_t>(received.size()));
        }
        RespondTo(*request);
    }
}

void SerialMultiplexer::RespondTo(const HartFrame& request)
{
    const std::optional<Multiplexer::Response> response =
        m_multiplexer.Exchange(request.address, request.command, request.data);
    // Without a response nothing is sent or logged, and the master sees silence.
    if (!response) return;
    HartFrame responseFrame{HartFrame::c_responseType,
                            request.address,
                            request.command,
                            {response->status, response->deviceStatus},
                            request.isPrimaryMaster};
    responseFrame.data.insert(responseFrame.data.end(), response->data.begin(), response->data.end());
    const Bytes bytes = responseFrame.ToBytes(5);
    {
        const std::scoped_lock lock(m_mutex);
        m_transmittedFrames.push_back(bytes);
    }
    if (m_transmissionSpeed == TransmissionSpeed::Unlimited) return m_line.Send(bytes);
    for (const std::uint8_t byte : bytes) {
        std::this_thread::sleep_for(std::chrono::microseconds(9170)); // 11 bits at 1200 baud.
        m_line.Send({byte});
    }
}
