#include "tests/framework/TestDtm.h"

#include <dlfcn.h>

namespace fs = std::filesystem;

using DTMChannels = DtmTest;

TEST_F(DTMChannels, LoadTheSatelliteLibrariesOnlyOnce)
{
    const ApartmentScope apartment;
    const fs::path folder = Settings::HomeFolder() / "system";
    const auto install = [&](const char* name) { fs::create_symlink(fs::path(LIBRARY_FOLDER) / name, folder / name); };
    const auto isLoaded = [&](const char* name) {
        return dlopen((folder / name).c_str(), RTLD_NOW | RTLD_NOLOAD) != nullptr;
    };
    fs::create_directory(folder);
    Settings::Set(u"Folders", u"System", Files::ToText(folder));

    install("TroskSatellite_02.dll");
    try {
        MakeObject<TestDtm>();
        ADD_FAILURE();
    } catch (const ComError& error) {
        EXPECT_EQ(error.Result(), E_FAIL);
    }
    // TroskSatellite_01.dll must be loaded first. It is missing, so TroskSatellite_02.dll is not loaded either.
    EXPECT_FALSE(isLoaded("TroskSatellite_02.dll"));
    EXPECT_EQ(log.Messages(), "Level: 1, KX20 [0]\nFailed to create a COM object\n\n");

    install("TroskSatellite_01.dll");
    EXPECT_TRUE(MakeObject<TestDtm>());
    EXPECT_TRUE(isLoaded("TroskSatellite_02.dll"));

    fs::remove_all(folder);
    EXPECT_TRUE(MakeObject<TestDtm>()); // The libraries are already loaded, so the DTM does not need the files.
}
