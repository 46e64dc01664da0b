// Functions for shared libraries. Once loaded, a library stays loaded until the process ends.
#pragma once

#include "platform/Result.h"
#include "platform/Text.h"

#include <filesystem>

// Returns the path of the library or program that contains the address.
std::filesystem::path GetLibraryPath(const void* address);

// Returns the folder of the library or program that calls this function. The path ends with a separator.
[[gnu::visibility("hidden")]] inline std::filesystem::path FolderOfThisLibrary()
{
    // Hidden visibility gives every library its own `here`, whose address identifies the library.
    static const char here = 0;
    return GetLibraryPath(&here).parent_path() / "";
}

// Loads the library from Settings::SystemFolder, or else from `folder`. Returns the result of its DllRegisterServer, or
// E_FAIL if that function cannot be loaded.
HRESULT RegisterLibrary(std::u16string_view name, const std::filesystem::path& folder);

// Loads a library and returns the address of one of its functions. Returns null if the library or the function is
// missing.
void* LoadFunction(const std::filesystem::path& library, const char* function);
Text GetLibraryLoadError(); // Describes why LoadFunction last failed on this thread.
