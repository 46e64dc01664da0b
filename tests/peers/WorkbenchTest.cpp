#include <gtest/gtest.h>

#include <csignal>
#include <cstdio>
#include <string>

#include <sys/wait.h>
#include <unistd.h>

// What ./run starts: it reads the instruments until Ctrl-C, and then leaves in good order.
TEST(Workbench, ReadsTheInstrumentsUntilItIsInterrupted)
{
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    const pid_t program = fork();
    if (program == 0) {
        dup2(ends[1], STDOUT_FILENO);
        execl(WORKBENCH, WORKBENCH, nullptr);
        _exit(127);
    }
    close(ends[1]);

    FILE* const output = fdopen(ends[0], "r");
    std::string printed;
    char line[1000];
    while (fgets(line, sizeof line, output)) {
        printed += line;
        if (std::string(line) == "Round 2\n") kill(program, SIGINT);
    }
    fclose(output);
    int status = 0;
    ASSERT_EQ(waitpid(program, &status, 0), program);
    EXPECT_TRUE(WIFEXITED(status));
    EXPECT_EQ(WEXITSTATUS(status), 0);
    EXPECT_NE(printed.find("PT-101    Brelm   PT-11 Pressure"), std::string::npos) << printed;
    EXPECT_EQ(printed.find("no answer"), std::string::npos) << printed;
    EXPECT_TRUE(printed.ends_with("Disconnecting\n"));
}
