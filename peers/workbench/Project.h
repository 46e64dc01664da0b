// What an engineer has in the frame: the DTM of the multiplexer, connected to the simulated plant, and below it a DTM
// for each instrument that the multiplexer has found.
#pragma once

#include "peers/frame/Frame.h"
#include "peers/workbench/Instrument.h"
#include "peers/workbench/Plant.h"

class Project
{
public:
    static constexpr std::u16string_view c_multiplexer = u"Multiplexer"; // Its system tag.

    Project(); // Registers all libraries that lie beside the DTM.
    Project(const Project&) = delete;
    Project& operator=(const Project&) = delete;
    ~Project() { m_frame->LetGoOfAll(); } // While the plant still answers.

    Frame& GetFrame() const { return *m_frame.Get(); }
    const std::vector<std::unique_ptr<Instrument>>& GetInstruments() const { return m_instruments; }

    void Connect(); // Throws std::runtime_error, which says what failed.

    // Returns at once; both calls come later, on this thread. At the end each instrument has its DTM.
    void FindInstruments(std::function<void(const std::string& percent)> progress, std::function<void()> done);

    // Asks each instrument. `done` comes when all have answered, or failed, within the time that the line needs for them.
    void AskAll(void (Instrument::*question)(std::function<void()> done), std::function<void()> done);

    void Disconnect(); // What AskAll asked must have ended.

private:
    void TakeList(std::u16string_view document);
    void AddInstruments();

    const FrameScope m_frame{FrameVersion::Fdt121};
    Plant m_plant{m_frame->Log()};
    std::vector<std::unique_ptr<Instrument>> m_instruments;
    std::size_t m_unanswered = 0;
    MessageReceiver m_later;
};
