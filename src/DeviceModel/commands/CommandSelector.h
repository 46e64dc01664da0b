// Finds the command that reads or writes a parameter.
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

    // Registers the command that reads or writes the parameter, unless the parameter already has such a command. Call
    // this only at startup, because it is not thread-safe.
    void RegisterParameterCommand(std::uint32_t parameter, std::uint32_t command, std::uint32_t transaction,
                                  CommandPurpose purpose);

    // Throws CBaseException if no command has been registered for this parameter and purpose.
    CCommandIdentifier GetCommandIdentifierForParameter(std::uint32_t parameter, CommandPurpose purpose) const;

    bool HasReadCommand(std::uint32_t parameter) const { return m_readCommands.contains(parameter); }

private:
    using CommandsByParameterId = std::map<std::uint32_t, CCommandIdentifier>;

    ICommonServices& m_services;
    CommandsByParameterId m_readCommands;
    CommandsByParameterId m_writeCommands;
};
