// Online help.
#pragma once

#include <cstdint>
#include <filesystem>

// Shows a page of a help file. No viewer for such files exists here, so the request goes to the debug output.
void OpenHelp(const std::filesystem::path& file, std::uint32_t contextId);
