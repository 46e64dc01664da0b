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

    // Finds the command that reads `parameter`, and sets the index parameters that tell the device which array element
    // to return. Throws CBaseException if there is no such command.
    virtual CCommandIdentifier GetCommandIdentifierForParameterRead(std::uint32_t parameter) = 0;

    // Does the same for the command that writes `parameter`. Also applies the user's changes, so that the command sends
    // the new values.
    virtual CCommandIdentifier GetCommandIdentifierForParameterWrite(std::uint32_t parameter) = 0;
};
