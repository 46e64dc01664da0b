// The window that ./run opens. Shows the devices of a simulated plant, their measured values and their user interfaces.
#pragma once

#include "peers/window/FrameWindow.h"
#include "peers/workbench/Project.h"

#include <QTimer>

class PlantWindow
{
public:
    PlantWindow();

    void Show();

    // Disconnects the devices and then quits the program, even if user interfaces are open.
    void Close();
    QWidget& GetWindow() { return m_window; }

private:
    void Connect();
    void FindInstruments();
    void AddFoundInstruments();
    void StartReading();
    void StartMethod(std::u16string_view methodName);
    void ReadAllInstruments();
    void Disconnect();
    void DisconnectInstruments();
    void DisconnectMultiplexer();

    Project m_project;
    FrameWindow m_window{m_project.GetFrame()};
    QTimer m_readTimer; // The pause before all values are read again.
    bool m_isConnected = false;
    bool m_isReading = false;
    bool m_isDisconnecting = false;
    bool m_isClosing = false;
};
