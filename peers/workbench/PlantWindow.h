// Shows the project in the window of a frame: the devices with their live values, and their user interfaces.
#pragma once

#include "peers/window/FrameWindow.h"
#include "peers/workbench/Project.h"

#include <QTimer>

class PlantWindow
{
public:
    PlantWindow();

    void Show();
    void Close(); // Whatever is open. The program ends when the devices are disconnected.

private:
    void Start();
    void ShowInstruments();
    void ReadAll();
    void End();

    Project m_project;
    FrameWindow m_window{m_project.GetFrame()};
    QTimer m_rounds;         // Between the end of one round and the next.
    bool m_isReading = false;
    bool m_isEnding = false;
};
