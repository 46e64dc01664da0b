// Connects a simulated multiplexer to a simulated serial line. Programs can open Port() and send commands.
#pragma once

#include "peers/multiplexer/HartFrame.h"
#include "peers/multiplexer/SerialLine.h"

#include <thread>

class SerialMultiplexer
{
public:
    enum class TransmissionSpeed
    {
        Unlimited,
        Baud1200 // Sends responses as slowly as a real modem.
    };
    explicit SerialMultiplexer(Multiplexer& multiplexer, TransmissionSpeed speed = TransmissionSpeed::Unlimited);
    ~SerialMultiplexer();

    const std::filesystem::path& Port() const { return m_line.Port(); }
    void Disconnect(); // Disconnects the line permanently.

    // Returns the HART frames that were received and sent since the last call.
    std::vector<Bytes> TakeFrames();

private:
    void ServeRequests();
    void RespondTo(const HartFrame& request);

    Multiplexer& m_multiplexer;
    const TransmissionSpeed m_transmissionSpeed;
    SerialLine m_line;
    std::mutex m_mutex; // Guards m_transmittedFrames.
    std::vector<Bytes> m_transmittedFrames;
    std::atomic<bool> m_isStopped = false;
    std::thread m_thread;
};
