// Opens pages of the online help. The application sets the function that displays them.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>

// Shows a help page in the viewer. If no viewer is set, only writes a debug message.
void OpenHelp(const std::filesystem::path& file, std::uint32_t contextId);

// Displays a help page. Runs on the thread that called OpenHelp().
using HelpViewer = std::function<void(const std::filesystem::path& file, std::uint32_t contextId)>;
void SetHelpViewer(HelpViewer viewer); // Pass null to remove the viewer.
