// Opens pages of the online help. The application sets the function that displays them.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>

// Shows a help page in the viewer. If no viewer is set, only writes a debug message.
void OpenHelp(const std::filesystem::path& file, std::uint32_t contextId);

// OpenHelp() calls the viewer on the current thread.
using HelpViewer = std::function<void(const std::filesystem::path& file, std::uint32_t contextId)>;
void SetHelpViewer(HelpViewer viewer); // Null removes the viewer.
