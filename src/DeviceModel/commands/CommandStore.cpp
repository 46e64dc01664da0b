#include "DeviceModel/commands/CommandStore.h"

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/INameLookup.h"

// Returns the id of a command in INameLookup, which also contains the ids of parameters. Adds 30000 to the command
// number, so that the result is not mistaken for a parameter id. Very large numbers are returned unchanged.
static std::uint32_t GetNameLookupId(std::uint32_t command)
{
    constexpr std::uint32_t base = 30000;
    return command < base - 1 ? base + command : command;
}

void CCommandStore::AddCommand(std::unique_ptr<CCommand> command, std::uint32_t number)
{
    const auto [place, isNew] = m_commands.try_emplace(number, std::move(command));
    if (!isNew) return;
    INameLookup& lookup = m_services.GetNameLookup();
    const Text& name = place->second->GetName();
    if (!lookup.HasName(name)) lookup.RegisterName(GetNameLookupId(number), name);
}

CCommand* CCommandStore::GetCommand(std::uint32_t number) const
{
    const auto found = m_commands.find(number);
    return found != m_commands.end() ? found->second.get() : nullptr;
}

void CCommandStore::RemoveCommand(std::uint32_t number) { m_commands.erase(number); }
