#include "DeviceModel/commands/CommandStore.h"

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/INameLookup.h"

// INameLookup uses one range of ids for parameters and commands. Add 30000 to the command number, so that the result is
// not the id of a parameter. Very large numbers stay unchanged, because they are already higher than all parameter ids.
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
