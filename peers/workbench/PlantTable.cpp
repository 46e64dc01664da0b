#include "peers/workbench/PlantTable.h"

#include <array>
#include <iostream>
#include <memory>

#include <unistd.h>

using namespace std::chrono_literals;

void PlantTable::Run()
{
    std::cout << "Connecting to the multiplexer" << std::endl;
    m_project.Connect();
    FindInstruments();
    for (int round = 1; !m_interrupted.Wait(0ms); ++round) {
        CallInstruments(&Instrument::ReadValue);
        PrintTable(round);
        WaitForObjectPumpingMessages(m_interrupted, 1000ms);
        m_project.GetFrame().TakeCalls(); // Keeps the log from growing without limit.
    }
    std::cout << "Disconnecting" << std::endl;
    CallInstruments(&Instrument::Disconnect);
    m_project.Disconnect();
}

void PlantTable::FindInstruments()
{
    // Shared with the callback, because the search can finish after an interrupt has ended this function.
    const auto isDone = std::make_shared<Event>(Event::Reset::Manual);
    m_project.FindInstruments(
        [](const std::string& percent) { std::cout << "Searching for instruments: " << percent << " %" << std::endl; },
        [isDone] { isDone->Set(); });
    const bool isFinished = WaitForObjectsPumpingMessages(std::array{isDone.get(), &m_interrupted}) == 0u;
    if (isFinished && m_project.GetInstruments().empty())
        throw std::runtime_error("No instruments were found:\n" + ToUtf8(m_project.GetFrame().TakeCalls()));
}

void PlantTable::CallInstruments(void (Instrument::*function)(std::function<void()> done))
{
    // Shared with the callback, because the DTM can respond after the timeout.
    const auto haveAllFinished = std::make_shared<Event>(Event::Reset::Manual);
    m_project.CallInstruments(function, [haveAllFinished] { haveAllFinished->Set(); });
    // Wait twice, because the first wait ends at once if the user had suspended the program for more than a minute.
    if (!WaitForObjectPumpingMessages(*haveAllFinished, 60s) && !WaitForObjectPumpingMessages(*haveAllFinished, 60s))
        throw std::runtime_error("The DTM has not responded to all requests");
}

void PlantTable::PrintTable(int round) const
{
    const bool isTerminal = isatty(STDOUT_FILENO);
    // In a terminal, erase the rest of the old line, which may be longer.
    const char* const end = isTerminal ? "\x1b[K\n" : "\n";
    // Move the cursor up, so that the new table overwrites the previous one.
    if (isTerminal && round > 1) std::cout << "\x1b[" << m_project.GetInstruments().size() + 2 << "A";
    std::cout << "Round " << round << end << Instrument::GetTableHeading() << end;
    for (const auto& instrument : m_project.GetInstruments())
        std::cout << instrument->GetTableRow() << end;
    std::cout << std::flush;
}
