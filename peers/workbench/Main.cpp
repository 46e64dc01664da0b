// The program that ./run starts. Shows a simulated plant in a window, or in the terminal if there is no display.
#include "peers/window/QtLoopBridge.h"
#include "peers/workbench/PlantTable.h"
#include "peers/workbench/PlantWindow.h"
#include "platform/Descriptor.h"
#include "platform/DescriptorWatch.h"

#include <QApplication>

#include <csignal>
#include <cstdlib>
#include <iostream>

#include <sys/signalfd.h>
#include <unistd.h>

// Returns null if there is no usable display.
static std::unique_ptr<QApplication> CreateApplication(int& count, char** arguments)
{
    const QByteArray platform = qgetenv("QT_QPA_PLATFORM");
    if (platform.isEmpty() && !qEnvironmentVariableIsSet("DISPLAY") && !qEnvironmentVariableIsSet("WAYLAND_DISPLAY"))
        return nullptr;
    // Add fallback platforms, because Qt terminates the program if none of the listed platforms works.
    qputenv("QT_QPA_PLATFORM", (platform.isEmpty() ? platform : platform + ";") + "xcb;wayland;offscreen");
    auto program = std::make_unique<QApplication>(count, arguments);
    return platform == "offscreen" || QApplication::platformName() != "offscreen" ? std::move(program) : nullptr;
}

static void RunWindow(Event& interrupted)
{
    const QtLoopBridge loop;
    FrameWindow::SetApplicationStyle();
    PlantWindow window;
    QTimer::singleShot(0, [&] { window.Show(); });
    QTimer watch; // Checks for Ctrl-C in the terminal.
    watch.callOnTimeout([&] {
        if (interrupted.Wait(std::chrono::milliseconds(0))) window.Close();
    });
    watch.start(200);
    QApplication::exec();
}

int main(int count, char** arguments)
{
    // Block the signals before the first thread starts, because new threads inherit the signal mask.
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGINT);
    sigaddset(&signals, SIGTERM);
    struct sigaction hangupAction = {};
    sigaction(SIGHUP, nullptr, &hangupAction);
    // Leave SIGHUP ignored if the program was started with nohup.
    if (hangupAction.sa_handler != SIG_IGN) sigaddset(&signals, SIGHUP);
    sigprocmask(SIG_BLOCK, &signals, nullptr);
    try {
        const std::unique_ptr<QApplication> program = CreateApplication(count, arguments);
        const ApartmentScope apartment;
        Event interrupted(Event::Reset::Manual);
        const Descriptor descriptor(signalfd(-1, &signals, SFD_CLOEXEC)); // Receives the blocked signals.
        const DescriptorWatch watch(descriptor.Get(), [&] {
            signalfd_siginfo ignored;
            if (read(descriptor.Get(), &ignored, sizeof ignored) > 0) interrupted.Set();
        });
        program ? RunWindow(interrupted) : PlantTable(interrupted).Run();
        return EXIT_SUCCESS;
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
    } catch (const ComError& error) {
        std::cerr << ToUtf8(error.Message()) << "\n" << ToUtf8(error.Description()) << "\n";
    }
    return EXIT_FAILURE;
}
