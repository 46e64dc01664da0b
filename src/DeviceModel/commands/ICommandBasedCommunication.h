// Looks up and sends the commands that read and write parameters. To just read or write a parameter, use ICommunication
// instead.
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

    // A write command can contain several parameters. Call this before WriteParameter, so that the other parameters are
    // sent with their current values from the device. Throws CBaseException if a read fails.
    virtual void ReadParametersOfWriteCommand(std::uint32_t parameter) = 0;

    // ExecuteReadCommand and ExecuteWriteCommand also run the device methods that IParameterAction defines for the
    // command's parameters.
    virtual void ExecuteReadCommand(const CCommandIdentifier& identifier) = 0;
    virtual void ExecuteWriteCommand(const CCommandIdentifier& identifier) = 0;

    // Returns the command that reads `parameter`. If the parameter is an array element, also sets the index that the
    // command sends. Throws CBaseException if there is no such command.
    virtual CCommandIdentifier GetCommandIdentifierForParameterRead(std::uint32_t parameter) = 0;

    // Like GetCommandIdentifierForParameterRead, but returns the command that writes `parameter`. Also applies the
    // user's changes, so that the command sends the new values.
    virtual CCommandIdentifier GetCommandIdentifierForParameterWrite(std::uint32_t parameter) = 0;
};
