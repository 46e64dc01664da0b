// Access to the commands that read and write parameters.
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

    // Reads the other parameters that are sent by the write command of `parameter`, so that the command does not
    // overwrite them with outdated values. Skips parameters that the device has sent recently and parameters that
    // cannot be read. If a read fails, logs the error, shows it to the user, and throws CBaseException.
    virtual void ReadParametersOfWriteCommand(std::uint32_t parameter) = 0;

    // Exchange the command with the device, and run the methods that belong to the parameters of the command.
    virtual void ExecuteReadCommand(const CCommandIdentifier& identifier) = 0;
    virtual void ExecuteWriteCommand(const CCommandIdentifier& identifier) = 0;

    // Return the command that reads or writes the parameter, and store the command's index values in the active store.
    // Throw CBaseException if there is no such command. GetCommandIdentifierForParameterWrite also applies the user's
    // changes, because a request contains only applied values.
    virtual CCommandIdentifier GetCommandIdentifierForParameterRead(std::uint32_t parameter) = 0;
    virtual CCommandIdentifier GetCommandIdentifierForParameterWrite(std::uint32_t parameter) = 0;
};
