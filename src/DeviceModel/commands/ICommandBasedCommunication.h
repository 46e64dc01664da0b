// Reads and writes parameters with the commands that contain them.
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

    // Send the command to the device, and run the device methods that its parameters require before and after it.
    virtual void ExecuteReadCommand(const CCommandIdentifier& identifier) = 0;
    virtual void ExecuteWriteCommand(const CCommandIdentifier& identifier) = 0;

    // Return the command that reads or writes `parameter`. Also store the index values that the command needs in their
    // parameters. Throw CBaseException if there is no such command.
    //
    // GetCommandIdentifierForParameterWrite also applies the changes that the user has made, because requests are built
    // only from applied values.
    virtual CCommandIdentifier GetCommandIdentifierForParameterRead(std::uint32_t parameter) = 0;
    virtual CCommandIdentifier GetCommandIdentifierForParameterWrite(std::uint32_t parameter) = 0;
};
