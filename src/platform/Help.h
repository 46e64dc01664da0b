// Online help. Call OpenHelp to show a help page; the host application decides how to show it by setting a viewer.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>

// Shows a help page in the help viewer. If no viewer is set, writes a message to the debug output instead.
void OpenHelp(const std::filesystem::path& file, std::uint32_t contextId);

// OpenHelp calls the viewer on the thread that called OpenHelp.
using HelpViewer = std::function<void(const std::filesystem::path& file, std::uint32_t contextId)>;
void SetHelpViewer(HelpViewer viewer); // Null removes the viewer.
