// What an engineer does with the program, from the first start to the end of the day: the multiplexer's DTM is created,
// connected and asked for its instruments, and each instrument gets a DTM that reads it again and again.
#pragma once

#include "peers/frame/Frame.h"
#include "peers/workbench/Instrument.h"
#include "peers/workbench/Plant.h"

class Workbench
{
public:
    explicit Workbench(Event& interrupted) : m_interrupted(interrupted) {}
    Workbench(const Workbench&) = delete;
    Workbench& operator=(const Workbench&) = delete;
    ~Workbench() { m_frame->LetGoOfAll(); } // While the plant still answers.

    // Until it is interrupted. Throws std::runtime_error, which says what failed.
    void Run();

private:
    void Create();
    void Connect();
    void Scan();
    void TakeList(std::u16string_view document);
    void AddInstruments();
    void Print(int round) const;
    void Close();
    void AskAll(void (Instrument::*question)(std::function<void()> done));

    Event& m_interrupted;
    const FrameScope m_frame{FrameVersion::Fdt121};
    Plant m_plant{m_frame->Log()};
    std::vector<std::unique_ptr<Instrument>> m_instruments;
    std::size_t m_unanswered = 0;
    Event m_allAnswered{Event::Reset::Manual};
};
