// The multiplexer at the end of a serial line. Whoever opens the port reaches it.
#pragma once

#include "peers/multiplexer/HartFrame.h"
#include "peers/multiplexer/SerialLine.h"

#include <thread>

class SerialFront
{
public:
    enum class Pace
    {
        AtOnce,
        Baud1200 // Each byte of an answer takes its time.
    };
    explicit SerialFront(Multiplexer& multiplexer, Pace pace = Pace::AtOnce);
    ~SerialFront();

    const std::filesystem::path& Port() const { return m_line.Port(); }
    void PullOut(); // For good.

    // What has passed since the last call, a frame each: what came, and the answer to it.
    std::vector<Bytes> TakeFrames();

private:
    void Serve();
    void Answer(const HartFrame& request);

    Multiplexer& m_multiplexer;
    const Pace m_pace;
    SerialLine m_line;
    std::mutex m_mutex; // Guards the frames.
    std::vector<Bytes> m_frames;
    std::atomic<bool> m_isOver = false;
    std::thread m_thread;
};
