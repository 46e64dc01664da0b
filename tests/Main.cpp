// Runs the tests of one folder. Each process gets an empty folder of its own for settings and registrations.
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#ifdef __SANITIZE_THREAD__
// Neither Qt nor the system's loader is built with the thread sanitizer, which therefore does not see how their threads
// wait for one another. What they copy and free is left out; code of ours that they call is still watched.
extern "C" const char* __tsan_default_suppressions()
{
    return "called_from_lib:libQt6Core.so\n"
           "called_from_lib:libQt6Gui.so\n"
           "called_from_lib:libQt6Widgets.so\n"
           "called_from_lib:ld-linux-x86-64.so\n";
}
#endif

int main(int argc, char** argv)
{
    testing::InitGoogleTest(&argc, argv);

    std::string home = std::filesystem::temp_directory_path() / "dtm-test-XXXXXX";
    if (!mkdtemp(home.data())) return 1;
    setenv("DTM_HOME", home.c_str(), 1);

    const int result = RUN_ALL_TESTS();
    std::error_code ignored;
    std::filesystem::remove_all(home, ignored);
    return result;
}
