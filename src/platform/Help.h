// Online help. OpenHelp shows a help page in the viewer that the host application has set.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>

// Writes a debug message if no help viewer is set.
void OpenHelp(const std::filesystem::path& file, std::uint32_t contextId);

// Runs on the thread that called OpenHelp().
using HelpViewer = std::function<void(const std::filesystem::path& file, std::uint32_t contextId)>;
void SetHelpViewer(HelpViewer viewer); // Null removes the viewer.
