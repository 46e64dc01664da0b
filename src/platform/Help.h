// Online help. The DTM calls OpenHelp, and the application that loaded the DTM can set a viewer that shows the page.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>

// Shows a help page in the help viewer. If no viewer is set, writes a message to the debug output instead.
void OpenHelp(const std::filesystem::path& file, std::uint32_t contextId);

// Runs on the thread that calls OpenHelp.
using HelpViewer = std::function<void(const std::filesystem::path& file, std::uint32_t contextId)>;
void SetHelpViewer(HelpViewer viewer); // Null removes the viewer.
