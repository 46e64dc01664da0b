// Stores the commands of a CCommandAssembler by number. Several threads may call GetCommand() at the same time, but not
// while another thread adds or removes a command.
#pragma once

#include "DeviceModel/commands/Command.h"

class ICommonServices;

class CCommandStore
{
public:
    explicit CCommandStore(ICommonServices& services) : m_services(services) {}

    void AddCommand(std::unique_ptr<CCommand> command, std::uint32_t number); // Has no effect if the number is in use.
    CCommand* GetCommand(std::uint32_t number) const;                         // Returns null if the command is unknown.
    void RemoveCommand(std::uint32_t number);

private:
    ICommonServices& m_services;
    std::map<std::uint32_t, std::unique_ptr<CCommand>> m_commands;
};
