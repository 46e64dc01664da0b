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

    // Call this before WriteParameter. The command that writes `parameter` may also write other parameters. This
    // function reads them first, so that the command does not overwrite them with outdated values.
    //
    // Skips parameters that were read recently or cannot be read. If a read fails, logs the error, shows it to the
    // user, and throws CBaseException.
    virtual void ReadParametersOfWriteCommand(std::uint32_t parameter) = 0;

    // Both functions send the command. They also run the device methods that IParameterAction defines for the
    // parameters in the command.
    virtual void ExecuteReadCommand(const CCommandIdentifier& identifier) = 0;
    virtual void ExecuteWriteCommand(const CCommandIdentifier& identifier) = 0;

    // Returns the command that reads `parameter`. Throws CBaseException if there is none. Also stores
    // CCommandIdentifier::indexParameterValues in the parameters, so that the command is ready to be sent.
    virtual CCommandIdentifier GetCommandIdentifierForParameterRead(std::uint32_t parameter) = 0;

    // Does the same for the command that writes `parameter`. Also applies the user's changes, because requests contain
    // only applied values.
    virtual CCommandIdentifier GetCommandIdentifierForParameterWrite(std::uint32_t parameter) = 0;
};
