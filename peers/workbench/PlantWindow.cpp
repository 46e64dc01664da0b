#include "peers/workbench/PlantWindow.h"

#include "fdt/UserInterfaces.h"
#include "ui/framework/QtText.h"

#include <QApplication>
#include <QScreen>

#include <utility>

// What the multiplexer does for its user: the names of its methods, and the keys of their labels.
static constexpr std::pair<const char16_t*, const char16_t*> c_methods[] = {
    {u"self_test_method", u"selftest"},
    {u"rebuild_loop", u"rebuild_loop_Label"},
    {u"write_mux_mode", u"write_mux_mode_Label"},
    {u"reset_method", u"reset_method_Label"},
};

PlantWindow::PlantWindow()
{
    QApplication::setQuitOnLastWindowClosed(false); // The devices are still to be disconnected then.
    m_window.AddDevice(Project::c_line, "HART line");
    m_window.AddDevice(Project::c_multiplexer, "KX20", Project::c_line);
    m_rounds.setSingleShot(true);
    m_rounds.callOnTimeout([this] { ReadAll(); });
    m_window.onClose = [this] {
        if (m_window.CloseControls()) Close();
        return m_isEnding;
    };
}

// Where the screen is too small for it, with its title bar, it fills that.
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
        m_project.GetInstruments().empty() ? FindInstruments() : BeginRounds();
    } catch (const std::exception& error) {
        m_window.Log("KX20", error.what());
    }
}

void PlantWindow::FindInstruments()
{
    m_window.Log("KX20", "looking for instruments");
    m_project.FindInstruments(
        [this](const std::string& percent) {
            m_window.SetValue(Project::c_multiplexer, QString("looking, %1 %").arg(percent.c_str()));
        },
        [this] { ShowInstruments(); });
}

void PlantWindow::ShowInstruments()
{
    if (m_isLeaving) return;
    const auto& instruments = m_project.GetInstruments();
    m_window.Log("KX20", QString("%1 instruments found").arg(instruments.size()));
    for (const auto& instrument : instruments)
        m_window.AddDevice(instrument->ChannelId(), QString::fromStdString(instrument->Tag()), Project::c_multiplexer);
    BeginRounds();
}

void PlantWindow::BeginRounds()
{
    std::vector<FrameWindow::Command> commands;
    for (const auto& [name, label] : c_methods)
        commands.push_back({ToQt(m_project.Translate(label)), [this, name = name] { StartMethod(name); }});
    commands.push_back({});
    commands.push_back({"Disconnect", [this] { Disconnect(); }});
    m_window.SetCommands(Project::c_multiplexer, std::move(commands));
    m_window.SetValue(Project::c_multiplexer, QString("%1 instruments").arg(m_project.GetInstruments().size()));
    ReadAll();
}

void PlantWindow::StartMethod(std::u16string_view name)
{
    const bool isStarted =
        m_window.ShowControl(Text(Project::c_multiplexer), c_onlineControl) && m_project.StartMethod(name);
    if (!isStarted) m_window.Log("KX20", "does not do that now");
}

void PlantWindow::ReadAll()
{
    m_isReading = true;
    m_project.AskAll(&Instrument::Read, [this] {
        m_isReading = false;
        for (const auto& instrument : m_project.GetInstruments())
            m_window.SetValue(instrument->ChannelId(), QString::fromStdString(instrument->Value()),
                              instrument->HasValue());
        m_project.GetFrame().TakeCalls(); // The log would grow for ever.
        m_isLeaving ? LeaveInstruments() : m_rounds.start(1000);
    });
}

// The end of the connection: what is being read comes first, then the instruments, then the multiplexer.
void PlantWindow::Disconnect()
{
    if (std::exchange(m_isLeaving, true)) return;
    m_window.Log("KX20", "disconnecting");
    m_window.SetCommands(Project::c_multiplexer, {});
    m_project.CancelWork(); // Nobody is read before it ends.
    m_rounds.stop();
    if (!m_isReading) LeaveInstruments();
}

void PlantWindow::LeaveInstruments()
{
    m_project.AskAll(&Instrument::Disconnect,
                     [this] { QTimer::singleShot(0, &m_window, [this] { LeaveMultiplexer(); }); });
}

void PlantWindow::LeaveMultiplexer()
{
    try {
        m_project.Disconnect();
    } catch (const std::exception& error) {
        m_window.Log("KX20", error.what());
    }
    if (m_isEnding) return QApplication::quit();
    m_isConnected = m_isLeaving = false;
    m_window.SetValue(Project::c_multiplexer, "disconnected");
    for (const auto& instrument : m_project.GetInstruments())
        m_window.SetValue(instrument->ChannelId(), {});
    m_window.SetCommands(Project::c_multiplexer, {{"Connect", [this] { Connect(); }}});
}

void PlantWindow::Close()
{
    if (std::exchange(m_isEnding, true)) return;
    m_isConnected ? Disconnect() : QApplication::quit();
}
