// Gives access to the commands that read and write parameters. To just read or write a parameter, use ICommunication.
#pragma once

#include "DeviceModel/commands/CommandIdentifier.h"

class CCommandAssembler;
class CCommandSelector;

class ICommandBasedCommunication
{
public:
    virtual ~ICommandBasedCommunication() = default;

    virtual CCommandAssembler& GetCommandAssembler() = 0;
    virtual CCommandSelector& GetCommandSelector() = 0;

    // Reads the other values in the parameter's write command, so that WriteParameter does not send outdated ones.
    // Throws CBaseException if a read fails.
    virtual void ReadParametersOfWriteCommand(std::uint32_t parameter) = 0;

    // ExecuteReadCommand and ExecuteWriteCommand also run the device methods that IParameterAction defines for the
    // command's parameters.
    virtual void ExecuteReadCommand(const CCommandIdentifier& identifier) = 0;
    virtual void ExecuteWriteCommand(const CCommandIdentifier& identifier) = 0;

    // Returns the command that reads `parameter`, and sets the parameters listed in the command's indexParameterValues.
    // Throws CBaseException if there is no such command.
    virtual CCommandIdentifier GetCommandIdentifierForParameterRead(std::uint32_t parameter) = 0;

    // Like GetCommandIdentifierForParameterRead, but for writing. Applies the user's changes, because requests ignore
    // unapplied values.
    virtual CCommandIdentifier GetCommandIdentifierForParameterWrite(std::uint32_t parameter) = 0;
};
