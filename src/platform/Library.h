// Functions for shared libraries. Once loaded, a library stays loaded until the process ends.
#pragma once

#include "platform/Result.h"
#include "platform/Text.h"

#include <filesystem>

// Returns the path of the library or program that contains the function or variable at `address`.
std::filesystem::path GetLibraryPath(const void* address);

// Returns the folder of the library or program that calls this function, with a slash at the end.
[[gnu::visibility("hidden")]] inline std::filesystem::path FolderOfThisLibrary()
{
    // The address of this variable identifies the library, because hidden visibility gives every library its own copy.
    static const char here = 0;
    return GetLibraryPath(&here).parent_path() / "";
}

// Registers a library's COM classes. Looks for the library in Settings::SystemFolder() first, then in `folder`.
HRESULT RegisterLibrary(std::u16string_view name, const std::filesystem::path& folder);

// Loads `library` and returns the address of `function`. Returns null on failure.
void* LoadFunction(const std::filesystem::path& library, const char* function);
Text GetLibraryLoadError(); // Describes why LoadFunction last failed on this thread.
