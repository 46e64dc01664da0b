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
    QWidget& GetWindow() { return m_window; }

private:
    void Connect();
    void FindInstruments();
    void ShowInstruments();
    void BeginRounds();
    void StartMethod(std::u16string_view name);
    void ReadAll();
    void Disconnect();
    void LeaveInstruments();
    void LeaveMultiplexer();

    Project m_project;
    FrameWindow m_window{m_project.GetFrame()};
    QTimer m_rounds; // Between the end of one round and the next.
    bool m_isConnected = false;
    bool m_isReading = false;
    bool m_isLeaving = false; // Until it is no longer connected.
    bool m_isEnding = false;
};
