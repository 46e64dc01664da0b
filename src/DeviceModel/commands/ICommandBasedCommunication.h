// Finds and sends the commands that read and write parameters. To read or write a parameter without knowing its
// command, use ICommunication.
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

    // Must be called before WriteParameter. The command that writes `parameter` may also contain other parameters. This
    // function reads them first, so that the command does not overwrite them with outdated values. Skips parameters
    // that the device has sent recently or that cannot be read. If a read fails, logs the error, shows it to the user,
    // and throws CBaseException.
    virtual void ReadParametersOfWriteCommand(std::uint32_t parameter) = 0;

    // Send the command to the device. Also run the device methods that are set for the parameters of this command. See
    // IParameterAction.
    virtual void ExecuteReadCommand(const CCommandIdentifier& identifier) = 0;
    virtual void ExecuteWriteCommand(const CCommandIdentifier& identifier) = 0;

    // Return the command that reads or writes `parameter`. Also set the parameters in CCommandIdentifier::indexValues.
    // Throw CBaseException if there is no such command.
    //
    // GetCommandIdentifierForParameterWrite also applies the changes that the user has made, because requests are built
    // only from applied values.
    virtual CCommandIdentifier GetCommandIdentifierForParameterRead(std::uint32_t parameter) = 0;
    virtual CCommandIdentifier GetCommandIdentifierForParameterWrite(std::uint32_t parameter) = 0;
};
