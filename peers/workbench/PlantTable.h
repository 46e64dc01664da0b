// Prints the measured values of the simulated plant as a table in the terminal, and updates them continuously.
#pragma once

#include "peers/workbench/Project.h"

class PlantTable
{
public:
    explicit PlantTable(Event& interrupted) : m_interrupted(interrupted) {}

    // Runs until the event `interrupted` is set. Throws std::runtime_error if a step fails.
    void Run();

private:
    void FindInstruments();
    void PrintTable(int round) const;
    void CallInstruments(void (Instrument::*function)(std::function<void()> done));

    Event& m_interrupted;
    Project m_project;
};
