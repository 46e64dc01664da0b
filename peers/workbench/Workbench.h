// Shows the instruments in a table on the terminal, round after round.
#pragma once

#include "peers/workbench/Project.h"

class Workbench
{
public:
    explicit Workbench(Event& interrupted) : m_interrupted(interrupted) {}

    // Until it is interrupted. Throws std::runtime_error, which says what failed.
    void Run();

private:
    void Scan();
    void Print(int round) const;
    void AskAll(void (Instrument::*question)(std::function<void()> done));

    Event& m_interrupted;
    Project m_project;
};
