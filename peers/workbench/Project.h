// What an engineer has in the frame: the DTM of a line into the simulated plant, below it that of the multiplexer, and
// below that a DTM for each instrument that the multiplexer has found.
#pragma once

#include "peers/frame/Frame.h"
#include "peers/workbench/Instrument.h"
#include "peers/workbench/Plant.h"

class Project
{
public:
    static constexpr std::u16string_view c_line = u"Line", c_multiplexer = u"Multiplexer"; // Their system tags.

    Project(); // Throws std::runtime_error, as Connect and Disconnect do: it says what failed.
    Project(const Project&) = delete;
    Project& operator=(const Project&) = delete;
    ~Project() { m_frame->LetGoOfAll(); } // While the plant still answers.

    Frame& GetFrame() const { return *m_frame.Get(); }
    const std::vector<std::unique_ptr<Instrument>>& GetInstruments() const { return m_instruments; }

    void Connect();

    // Returns at once; both calls come later, on this thread. At the end each instrument has its DTM.
    void FindInstruments(std::function<void(const std::string& percent)> progress, std::function<void()> done);

    // Asks each instrument. `done` comes when all have answered, or failed, within the time that the line needs for
    // them.
    void AskAll(void (Instrument::*question)(std::function<void()> done), std::function<void()> done);

    // Of the multiplexer. Its pages appear in the online user interface, which must be open.
    bool StartMethod(std::u16string_view name);
    void CancelWork();                             // A method, or a search for instruments.
    Text Translate(std::u16string_view key) const; // A text of the multiplexer's DTM.

    void Disconnect(); // What AskAll asked must have ended. Connect leads back.

private:
    void AddDtms();
    void TakeList(std::u16string_view document);
    void AddInstruments();

    const FrameScope m_frame{FrameVersion::Fdt121};
    Plant m_plant{m_frame->Log()};
    std::vector<std::unique_ptr<Instrument>> m_instruments;
    std::size_t m_unanswered = 0;
    MessageReceiver m_later;
};
