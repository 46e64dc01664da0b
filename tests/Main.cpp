// The main function of the test programs. Gives each process its own empty folder for settings and registrations.
#include "peers/frame/CallLog.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

int main(int argc, char** argv)
{
    testing::InitGoogleTest(&argc, argv);

    std::string home = std::filesystem::temp_directory_path() / "dtm-test-XXXXXX";
    if (!mkdtemp(home.data())) return 1;
    setenv("DTM_HOME", home.c_str(), 1);

    CallLog::onWaitTimeout = [](const std::string& reason) { ADD_FAILURE() << reason; };
    const int result = RUN_ALL_TESTS();
    std::error_code ignored;
    std::filesystem::remove_all(home, ignored);
    return result;
}
