// Shows the program at work with a simulated plant, until Ctrl-C.
#include "peers/workbench/Workbench.h"
#include "platform/Descriptor.h"
#include "platform/DescriptorWatch.h"

#include <csignal>
#include <cstdlib>
#include <iostream>

#include <sys/signalfd.h>
#include <unistd.h>

int main()
{
    // Before there are threads: the signal is read from a descriptor.
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGINT);
    sigaddset(&signals, SIGTERM);
    sigprocmask(SIG_BLOCK, &signals, nullptr);
    try {
        const ApartmentScope apartment;
        Event interrupted(Event::Reset::Manual);
        const Descriptor descriptor(signalfd(-1, &signals, SFD_CLOEXEC));
        const DescriptorWatch watch(descriptor.Get(), [&] {
            signalfd_siginfo ignored;
            if (read(descriptor.Get(), &ignored, sizeof ignored) > 0) interrupted.Set();
        });
        Workbench(interrupted).Run();
        return EXIT_SUCCESS;
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
    } catch (const ComError& error) {
        std::cerr << ToUtf8(error.Message()) << "\n" << ToUtf8(error.Description()) << "\n";
    }
    return EXIT_FAILURE;
}
