#include "platform/Help.h"

#include "platform/DebugOutput.h"
#include "platform/Files.h"
#include "platform/Format.h"

void OpenHelp(const std::filesystem::path& file, std::uint32_t contextId)
{
    WriteDebugOutput(Format(u"Help requested: page %u of %s\n", contextId, Files::ToText(file)));
}
