#include "platform/Help.h"

#include "platform/DebugOutput.h"
#include "platform/Files.h"
#include "platform/Format.h"

#include <mutex>

// Guards g_viewer. Unlock this mutex before calling the viewer, because the viewer may call SetHelpViewer().
static std::mutex g_mutex;
static HelpViewer g_viewer;

void SetHelpViewer(HelpViewer viewer)
{
    const std::scoped_lock lock(g_mutex);
    g_viewer = std::move(viewer);
}

void OpenHelp(const std::filesystem::path& file, std::uint32_t contextId)
{
    std::unique_lock lock(g_mutex);
    const HelpViewer viewer = g_viewer;
    lock.unlock();
    if (viewer) return viewer(file, contextId);
    WriteDebugOutput(Format(u"Help requested: page %u of %s\n", contextId, Files::ToText(file)));
}
