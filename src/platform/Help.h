// Online help. A DTM asks for a page; the program that it runs in shows it, if it can.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>

void OpenHelp(const std::filesystem::path& file, std::uint32_t contextId); // Without a viewer: to the debug output.

// For the whole program, from now on. Called on the thread that asks. Null: none.
using HelpViewer = std::function<void(const std::filesystem::path& file, std::uint32_t contextId)>;
void SetHelpViewer(HelpViewer viewer);
