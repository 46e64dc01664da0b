// Knows which command reads and which one writes a parameter. It is filled at the start; from then on any thread may
// ask.
#pragma once

#include "DeviceModel/commands/CommandIdentifier.h"

class ICommonServices;

enum class CommandPurpose
{
    Read,
    Write,
};

class CCommandSelector
{
public:
    explicit CCommandSelector(ICommonServices& services) : m_services(services) {}

    // Of several commands for the same purpose the first one counts.
    void RegisterParameterCommand(std::uint32_t parameter, std::uint32_t command, std::uint32_t transaction,
                                  CommandPurpose purpose);

    // Without a command it logs and throws CBaseException.
    CCommandIdentifier GetCommandIdentifierForParameter(std::uint32_t parameter, CommandPurpose purpose) const;

    bool HasReadCommand(std::uint32_t parameter) const { return m_readers.contains(parameter); }

private:
    using Commands = std::map<std::uint32_t, CCommandIdentifier>; // By parameter.

    ICommonServices& m_services;
    Commands m_readers;
    Commands m_writers;
};
