#include "peers/workbench/PlantWindow.h"

#include "fdt/UserInterfaces.h"
#include "ui/framework/QtText.h"

#include <QApplication>
#include <QScreen>

#include <utility>

// The device methods in the multiplexer's menu, and the translation keys of their labels.
static constexpr std::pair<const char16_t*, const char16_t*> c_methods[] = {
    {u"self_test_method", u"selftest"},
    {u"rebuild_loop", u"rebuild_loop_Label"},
    {u"write_mux_mode", u"write_mux_mode_Label"},
    {u"reset_method", u"reset_method_Label"},
};

PlantWindow::PlantWindow()
{
    QApplication::setQuitOnLastWindowClosed(false); // Close() quits after disconnecting the devices.
    m_window.AddDevice(Project::c_lineSystemTag, "HART line");
    m_window.AddDevice(Project::c_multiplexerSystemTag, "KX20", Project::c_lineSystemTag);
    m_readTimer.setSingleShot(true);
    m_readTimer.callOnTimeout([this] { ReadAllInstruments(); });
    m_window.onClose = [this] {
        if (m_window.CloseControls()) Close();
        return m_isClosing;
    };
}

// Maximizes the window if the screen is too small for it and its title bar.
void PlantWindow::Show()
{
    const QSize room = m_window.screen()->availableSize() - QSize(0, 40);
    m_window.size().expandedTo(room) == room ? m_window.show() : m_window.showMaximized();
    QTimer::singleShot(0, &m_window, [this] { Connect(); });
}

void PlantWindow::Connect()
{
    try {
        m_window.Log("KX20", "connecting");
        m_project.Connect();
        m_isConnected = true;
        m_project.GetInstruments().empty() ? FindInstruments() : StartReading();
    } catch (const std::exception& error) {
        m_window.Log("KX20", error.what());
    }
}

void PlantWindow::FindInstruments()
{
    m_window.Log("KX20", "searching for instruments");
    m_project.FindInstruments(
        [this](const std::string& percent) {
            m_window.SetDeviceValue(Project::c_multiplexerSystemTag, QString("search: %1 %").arg(percent.c_str()));
        },
        [this] { AddFoundInstruments(); });
}

void PlantWindow::AddFoundInstruments()
{
    if (m_isDisconnecting) return;
    const auto& instruments = m_project.GetInstruments();
    m_window.Log("KX20", QString("%1 instruments found").arg(instruments.size()));
    for (const auto& instrument : instruments)
        m_window.AddDevice(instrument->ChannelId(), QString::fromStdString(instrument->Tag()),
                           Project::c_multiplexerSystemTag);
    StartReading();
}

void PlantWindow::StartReading()
{
    std::vector<FrameWindow::MenuCommand> commands;
    for (const auto& [name, label] : c_methods)
        commands.push_back({ToQt(m_project.GetTranslatedText(label)), [this, name = name] { StartMethod(name); }});
    commands.push_back({});
    commands.push_back({"Disconnect", [this] { Disconnect(); }});
    m_window.SetMenuCommands(Project::c_multiplexerSystemTag, std::move(commands));
    m_window.SetDeviceValue(Project::c_multiplexerSystemTag,
                            QString("%1 instruments").arg(m_project.GetInstruments().size()));
    ReadAllInstruments();
}

void PlantWindow::StartMethod(std::u16string_view methodName)
{
    // Do not start a method if Ctrl-C was pressed while the menu was open. The method would ask the user a question,
    // and the disconnect would wait for the answer.
    const bool isStarted = m_window.ShowControl(Text(Project::c_multiplexerSystemTag), c_onlineControlProgId) &&
                           !m_isDisconnecting && m_project.StartMethod(methodName);
    if (!isStarted) m_window.Log("KX20", "this method cannot start now");
}

void PlantWindow::ReadAllInstruments()
{
    m_isReading = true;
    m_project.CallInstruments(&Instrument::ReadValue, [this] {
        m_isReading = false;
        for (const auto& instrument : m_project.GetInstruments())
            m_window.SetDeviceValue(instrument->ChannelId(), QString::fromStdString(instrument->DisplayText()),
                                    instrument->HasValue());
        m_project.GetFrame().TakeCalls(); // Keeps the log from growing without limit.
        m_isDisconnecting ? DisconnectInstruments() : m_readTimer.start(1000);
    });
}

// Disconnects the instruments and then the multiplexer, as soon as no read is pending.
void PlantWindow::Disconnect()
{
    if (std::exchange(m_isDisconnecting, true)) return;
    m_window.Log("KX20", "disconnecting");
    m_window.SetMenuCommands(Project::c_multiplexerSystemTag, {});
    // The disconnect must wait for the current reads, and a running device method would delay these reads.
    m_project.CancelMethodAndSearch();
    m_readTimer.stop();
    if (!m_isReading) DisconnectInstruments();
}

void PlantWindow::DisconnectInstruments()
{
    m_project.CallInstruments(&Instrument::Disconnect,
                              [this] { QTimer::singleShot(0, &m_window, [this] { DisconnectMultiplexer(); }); });
}

void PlantWindow::DisconnectMultiplexer()
{
    try {
        m_project.Disconnect();
    } catch (const std::exception& error) {
        m_window.Log("KX20", error.what());
    }
    if (m_isClosing) return QApplication::quit();
    m_isConnected = m_isDisconnecting = false;
    m_window.SetDeviceValue(Project::c_multiplexerSystemTag, "disconnected");
    for (const auto& instrument : m_project.GetInstruments())
        m_window.SetDeviceValue(instrument->ChannelId(), {});
    m_window.SetMenuCommands(Project::c_multiplexerSystemTag, {{"Connect", [this] { Connect(); }}});
}

void PlantWindow::Close()
{
    if (std::exchange(m_isClosing, true)) return;
    m_isConnected ? Disconnect() : QApplication::quit();
}
