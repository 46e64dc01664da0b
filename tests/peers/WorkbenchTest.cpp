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

// Starts the program as ./run does. When the program prints a line that contains the text, sends a signal to the
// program, by default the one of Ctrl-C.
Session RunUntil(const char* text, const char* platform, const char* display = nullptr, int signal = SIGINT)
{
    int ends[2];
    EXPECT_EQ(pipe(ends), 0);
    const pid_t program = fork();
    if (program == 0) {
        dup2(ends[1], STDOUT_FILENO);
        display ? setenv("DISPLAY", display, 1) : unsetenv("DISPLAY");
        unsetenv("WAYLAND_DISPLAY");
        platform ? setenv("QT_QPA_PLATFORM", platform, 1) : unsetenv("QT_QPA_PLATFORM");
        execl(WORKBENCH, WORKBENCH, nullptr);
        _exit(127);
    }
    close(ends[1]);

    Session run;
    FILE* const output = fdopen(ends[0], "r");
    char line[1000];
    while (fgets(line, sizeof line, output)) {
        run.printed += line;
        if (std::string(line).find(text) != std::string::npos) kill(program, signal);
    }
    fclose(output);
    EXPECT_EQ(waitpid(program, &run.status, 0), program);
    return run;
}

} // namespace

TEST(Workbench, ShutsDownCleanlyWhenItsTerminalIsClosed)
{
    const Session run = RunUntil("Round 1\n", nullptr, nullptr, SIGHUP);
    EXPECT_TRUE(WIFEXITED(run.status));
    EXPECT_TRUE(run.printed.ends_with("Disconnecting\n")) << run.printed;
}

// Without a screen, the program shows a table, reads the instruments until Ctrl-C, and then shuts down cleanly.
TEST(Workbench, ReadsTheInstrumentsUntilItIsInterrupted)
{
    const Session run = RunUntil("Round 2\n", nullptr);
    EXPECT_TRUE(WIFEXITED(run.status));
    EXPECT_EQ(WEXITSTATUS(run.status), 0);
    EXPECT_NE(run.printed.find("PT-101    Brelm   PT-11 Pressure"), std::string::npos) << run.printed;
    EXPECT_EQ(run.printed.find("no response"), std::string::npos) << run.printed;
    EXPECT_TRUE(run.printed.ends_with("Disconnecting\n"));
}

TEST(Workbench, ShowsItsTableIfTheScreenDoesNotRespond)
{
    for (const char* platform : std::initializer_list<const char*>{nullptr, "wayland"}) {
        const Session run = RunUntil("Round 1\n", platform, ":4711");
        EXPECT_TRUE(WIFEXITED(run.status));
        EXPECT_EQ(WEXITSTATUS(run.status), 0);
        EXPECT_TRUE(run.printed.ends_with("Disconnecting\n")) << run.printed;
    }
}

TEST(Workbench, OpensAWindowIfThereIsAScreen)
{
    const Session run = RunUntil("12 instruments found", "offscreen");
    EXPECT_TRUE(WIFEXITED(run.status));
    EXPECT_EQ(WEXITSTATUS(run.status), 0);
    EXPECT_NE(run.printed.find("KX20: disconnecting\n"), std::string::npos) << run.printed;
}
