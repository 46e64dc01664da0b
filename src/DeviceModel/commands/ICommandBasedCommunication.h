// Finds and sends the commands that read and write parameters. For simple reads and writes, use ICommunication.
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

    // Call this before WriteParameter. A write command can contain several parameters, so this function reads the
    // current values of the other parameters from the device. Otherwise, the command could overwrite them with old
    // values. Throws CBaseException if a read fails.
    virtual void ReadParametersOfWriteCommand(std::uint32_t parameter) = 0;

    // Send the command and also run the device methods that belong to its parameters (see IParameterAction).
    virtual void ExecuteReadCommand(const CCommandIdentifier& identifier) = 0;
    virtual void ExecuteWriteCommand(const CCommandIdentifier& identifier) = 0;

    // Returns the command that reads `parameter`. If the command needs array indexes, also stores them in the active
    // parameter store. Throws CBaseException if there is no such command.
    virtual CCommandIdentifier GetCommandIdentifierForParameterRead(std::uint32_t parameter) = 0;

    // Returns the command that writes `parameter`. Also applies all changes that the user has not applied yet, because
    // commands send only applied values. If the command needs array indexes, also stores them in the active parameter
    // store. Throws CBaseException if there is no such command.
    virtual CCommandIdentifier GetCommandIdentifierForParameterWrite(std::uint32_t parameter) = 0;
};
