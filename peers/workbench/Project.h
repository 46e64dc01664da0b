// The DTMs in the simulated frame: a HART line, a multiplexer, and the instruments that the multiplexer found.
#pragma once

#include "peers/frame/Frame.h"
#include "peers/workbench/Instrument.h"
#include "peers/workbench/Plant.h"

class Project
{
public:
    static constexpr std::u16string_view c_lineSystemTag = u"Line", c_multiplexerSystemTag = u"Multiplexer";

    // The constructor, Connect() and Disconnect() throw std::runtime_error if they fail.
    Project();
    Project(const Project&) = delete;
    Project& operator=(const Project&) = delete;
    ~Project() { m_frame->DiscardAllDtms(); } // The DTMs must be released before m_plant is deleted.

    Frame& GetFrame() const { return *m_frame.Get(); }
    const std::vector<std::unique_ptr<Instrument>>& GetInstruments() const { return m_instruments; }

    void Connect();

    // Starts a search for instruments, and calls `done` on this thread when their DTMs have been added. Throws
    // std::runtime_error if the DTM rejects the search.
    void FindInstruments(std::function<void(const std::string& percent)> progress, std::function<void()> done);

    // Calls `function` for each instrument, and then `done` when all instruments have finished or failed.
    void CallInstruments(void (Instrument::*function)(std::function<void()> done), std::function<void()> done);

    // Starts a device method in the online user interface, which must be open. Returns false if the method cannot start
    // now.
    bool StartMethod(std::u16string_view methodName);

    // Cancels any running device method and any running search for instruments.
    void CancelMethodAndSearch();
    Text GetTranslatedText(std::u16string_view key) const; // From the multiplexer's DTM.

    // Disconnects the multiplexer. If CallInstruments() was called, first wait until its `done` callback has returned.
    void Disconnect();

private:
    void AddDtms();
    void ReadInstrumentList(std::u16string_view document);
    void AddInstruments();

    const FrameScope m_frame{FrameVersion::Fdt121};
    Plant m_plant{m_frame->Log()};
    std::vector<std::unique_ptr<Instrument>> m_instruments;
    std::size_t m_pendingInstrumentCalls = 0;
    MessageReceiver m_messageReceiver;
};
