// All commands that the description of a device defines. It is filled at the start; from then on any thread may ask.
#pragma once

#include "DeviceModel/commands/Command.h"

class ICommonServices;

class CCommandStore
{
public:
    explicit CCommandStore(ICommonServices& services) : m_services(services) {}

    void AddCommand(std::unique_ptr<CCommand> command, std::uint32_t number); // The first one of a number stays.
    CCommand* GetCommand(std::uint32_t number) const;                         // Null if there is none.
    void RemoveCommand(std::uint32_t number);

private:
    ICommonServices& m_services;
    std::map<std::uint32_t, std::unique_ptr<CCommand>> m_commands;
};
