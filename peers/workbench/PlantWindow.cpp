#include "peers/workbench/PlantWindow.h"

#include "fdt/IDtm.h"

#include <QApplication>

PlantWindow::PlantWindow()
{
    m_window.AddDevice(u"Line", "HART line"); // Has no DTM.
    m_window.AddDevice(Project::c_multiplexer, "KX20", u"Line");
    m_rounds.setSingleShot(true);
    m_rounds.callOnTimeout([this] { ReadAll(); });
    m_window.onClose = [this] {
        if (m_window.CloseControls()) Close();
        return m_isEnding;
    };
}

void PlantWindow::Show()
{
    m_window.show();
    QTimer::singleShot(0, &m_window, [this] { Start(); });
}

void PlantWindow::Start()
{
    try {
        m_window.Log("KX20", "connecting");
        m_project.Connect();
        VARIANT_BOOL isTaken = VARIANT_FALSE;
        m_project.GetFrame().Dtm(Project::c_multiplexer).dtm.As<IDtm>()->PrivateDialogEnabled(VARIANT_TRUE, &isTaken);
        m_window.Log("KX20", "looking for instruments");
        m_project.FindInstruments(
            [this](const std::string& percent) {
                m_window.SetValue(Project::c_multiplexer, QString("looking, %1 %").arg(percent.c_str()));
            },
            [this] { ShowInstruments(); });
    } catch (const std::exception& error) {
        m_window.Log("KX20", error.what());
    }
}

void PlantWindow::ShowInstruments()
{
    const auto& instruments = m_project.GetInstruments();
    m_window.SetValue(Project::c_multiplexer, QString("%1 instruments").arg(instruments.size()));
    m_window.Log("KX20", QString("%1 instruments found").arg(instruments.size()));
    for (const auto& instrument : instruments)
        m_window.AddDevice(instrument->ChannelId(), QString::fromStdString(instrument->Tag()), Project::c_multiplexer);
    ReadAll();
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
        m_isEnding ? End() : m_rounds.start(1000);
    });
}

void PlantWindow::Close()
{
    if (m_isEnding) return;
    m_isEnding = true;
    m_rounds.stop();
    m_window.Log("KX20", "disconnecting");
    if (!m_isReading) End();
}

void PlantWindow::End()
{
    m_project.AskAll(&Instrument::Disconnect, [this] {
        QTimer::singleShot(0, &m_window, [this] {
            m_project.Disconnect();
            QApplication::quit();
        });
    });
}
