// Other shared libraries.
#pragma once

#include "platform/Result.h"
#include "platform/Text.h"

#include <filesystem>

// Asks a library to register its classes. A bare name is looked up in the system folder (a setting) first, then beside
// `askingLibrary`. E_FAIL if there is no such file or if it cannot register itself.
HRESULT RegisterLibrary(std::u16string_view name, const std::filesystem::path& askingLibrary);

// The folder of the library or program that holds this address, with a separator at its end. Pass a function of your
// own.
std::filesystem::path FolderOfLibrary(const void* address);
