// Shared libraries. Once loaded, they stay until the process ends.
#pragma once

#include "platform/Result.h"
#include "platform/Text.h"

#include <filesystem>

// The file of the library or program that holds this address.
std::filesystem::path LibraryAt(const void* address);

// The folder of the library or program whose code calls this, with a separator at its end.
[[gnu::visibility("hidden")]] inline std::filesystem::path FolderOfThisLibrary()
{
    static const char here = 0; // Hidden, so that every library has one of its own.
    return LibraryAt(&here).parent_path() / "";
}

// Asks a library to register its classes. It is looked for in the system folder (a setting) first, then in `folder`.
// E_FAIL if it is found in neither or cannot register anything, else its own answer.
HRESULT RegisterLibrary(std::u16string_view name, const std::filesystem::path& folder);

// Loads a library and finds one of its functions; null if either fails.
void* LoadFunction(const std::filesystem::path& library, const char* function);
Text LoadError(); // Why the last one on this thread failed.
