// Online help.
#pragma once

#include <cstdint>
#include <filesystem>

// Shows a page of a help file. No viewer for such files exists here, so the request is written to stderr.
void OpenHelp(const std::filesystem::path& file, std::uint32_t contextId);
