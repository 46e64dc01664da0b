// Loads shared libraries, and finds the folder of a loaded library. These functions never unload a library.
#pragma once

#include "platform/Result.h"
#include "platform/Text.h"

#include <filesystem>

// Returns the path of the library or program that contains the function or variable at `address`.
std::filesystem::path GetLibraryPath(const void* address);

[[gnu::visibility("hidden")]] inline std::filesystem::path FolderOfThisLibrary()
{
    // Hidden visibility gives every library its own `here`, so the address of `here` identifies the library.
    static const char here = 0;
    return GetLibraryPath(&here).parent_path() / "";
}

// Registers a library's COM classes. Looks for the library in Settings::SystemFolder() first, then in `folder`.
HRESULT RegisterLibrary(std::u16string_view name, const std::filesystem::path& folder);

void* LoadFunction(const std::filesystem::path& library, const char* function); // Returns null on failure.
Text GetLibraryLoadError(); // Describes why LoadFunction last failed on this thread.
