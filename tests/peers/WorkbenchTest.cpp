/*
 * Runs the real workbench program as a child process and checks what it prints and how it ends.
 * RunUntil() reads the output through a pipe, sends a signal once an expected text appears, and
 * keeps reading until the program closes its output. The tests then examine the collected text and
 * the wait status.
 */
#include <gtest/gtest.h>

#include <csignal>
#include <cstdio>
#include <string>

#include <sys/wait.h>
#include <unistd.h>

namespace {

struct Session
{
    std::string printed;
    int status;
};

// Starts the workbench, and sends it `signal` when it prints a line that contains `text`.
Session RunUntil(const char* text, const char* platform, const char* display = nullptr, int signal = SIGINT)
{
    int pipeEnds[2];
    EXPECT_EQ(pipe(pipeEnds), 0);
    const pid_t program = fork();
    if (program == 0) {
        dup2(pipeEnds[1], STDOUT_FILENO);
        display ? setenv("DISPLAY", display, 1) : unsetenv("DISPLAY");
        unsetenv("WAYLAND_DISPLAY");
        platform ? setenv("QT_QPA_PLATFORM", platform, 1) : unsetenv("QT_QPA_PLATFORM");
        execl(WORKBENCH, WORKBENCH, nullptr);
        // Reached only if execl() fails. _exit() ends the child without running the exit handlers
        // or flushing the buffers it inherited from the test program.
        _exit(127);
    }
    // While this process kept its own copy of the write end open, fgets() would never see the end
    // of the output, and the loop below would hang.
    close(pipeEnds[1]);

    Session session;
    FILE* const output = fdopen(pipeEnds[0], "r");
    char line[1000];
    while (fgets(line, sizeof line, output)) {
        session.printed += line;
        if (std::string(line).find(text) != std::string::npos) kill(program, signal);
    }
    fclose(output);
    EXPECT_EQ(waitpid(program, &session.status, 0), program);
    return session;
}

} // namespace

TEST(Workbench, ShutsDownCleanlyWhenItsTerminalIsClosed)
{
    const Session session = RunUntil("Round 1\n", nullptr, nullptr, SIGHUP);
    // A program killed by SIGHUP would make WIFEXITED false, so this shows that the workbench
    // handles the signal and exits by itself.
    EXPECT_TRUE(WIFEXITED(session.status));
    EXPECT_TRUE(session.printed.ends_with("Disconnecting\n")) << session.printed;
}

// At 90 percent, the DTM is identifying the last instrument, so the search finishes while the workbench is closing.
TEST(Workbench, CanBeInterruptedAtTheEndOfTheSearch)
{
    const Session session = RunUntil("Searching for instruments: 9", nullptr);
    EXPECT_TRUE(WIFEXITED(session.status)) << session.printed;
    EXPECT_EQ(WEXITSTATUS(session.status), 0);
}

// Without a graphical display, the workbench prints a table of the instruments until the user presses Ctrl-C.
TEST(Workbench, ReadsTheInstrumentsUntilItIsInterrupted)
{
    const Session session = RunUntil("Round 2\n", nullptr);
    EXPECT_TRUE(WIFEXITED(session.status));
    EXPECT_EQ(WEXITSTATUS(session.status), 0);
    EXPECT_NE(session.printed.find("PT-101    Brelm   PT-11 Pressure"), std::string::npos) << session.printed;
    EXPECT_EQ(session.printed.find("no response"), std::string::npos) << session.printed;
    EXPECT_TRUE(session.printed.ends_with("Disconnecting\n"));
}

TEST(Workbench, RunsInTheTerminalIfTheScreenDoesNotRespond)
{
    // With nullptr, QT_QPA_PLATFORM is unset and the choice is left to Qt; "wayland" demands a
    // platform although RunUntil() has removed WAYLAND_DISPLAY. Both must end up in the terminal.
    for (const char* platform : std::initializer_list<const char*>{nullptr, "wayland"}) {
        const Session session = RunUntil("Round 1\n", platform, ":4711");
        EXPECT_TRUE(WIFEXITED(session.status));
        EXPECT_EQ(WEXITSTATUS(session.status), 0);
        EXPECT_TRUE(session.printed.ends_with("Disconnecting\n")) << session.printed;
    }
}

TEST(Workbench, OpensAWindowIfThereIsAScreen)
{
    const Session session = RunUntil("12 instruments found", "offscreen");
    EXPECT_TRUE(WIFEXITED(session.status));
    EXPECT_EQ(WEXITSTATUS(session.status), 0);
    EXPECT_NE(session.printed.find("KX20: disconnecting\n"), std::string::npos) << session.printed;
}
