// Online help. OpenHelp shows a help page in the viewer that the host application has set.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>

// Shows a help page in the help viewer. If no viewer is set, writes a message to the debug output instead.
void OpenHelp(const std::filesystem::path& file, std::uint32_t contextId);

// Shows a help page. Runs on the thread that called OpenHelp.
using HelpViewer = std::function<void(const std::filesystem::path& file, std::uint32_t contextId)>;
void SetHelpViewer(HelpViewer viewer); // Null removes the viewer.
