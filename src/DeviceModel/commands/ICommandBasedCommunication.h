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

    // Reads the other parameters that the write command of `parameter` contains. Call this before WriteParameter,
    // otherwise the command may overwrite them with outdated values. Skips parameters that the device has sent recently
    // or that cannot be read. If a read fails, logs the error, shows it to the user, and throws CBaseException.
    virtual void ReadParametersOfWriteCommand(std::uint32_t parameter) = 0;

    // Both functions also run the device methods that are assigned to the parameters in the command (see
    // IParameterAction).
    virtual void ExecuteReadCommand(const CCommandIdentifier& identifier) = 0;
    virtual void ExecuteWriteCommand(const CCommandIdentifier& identifier) = 0;

    // Both functions return the command that reads or writes `parameter`, and throw CBaseException if there is none.
    // They also set the parameters in CCommandIdentifier::indexValues, so that the command can be sent.
    //
    // GetCommandIdentifierForParameterWrite also applies the user's changes, because requests contain only applied
    // values.
    virtual CCommandIdentifier GetCommandIdentifierForParameterRead(std::uint32_t parameter) = 0;
    virtual CCommandIdentifier GetCommandIdentifierForParameterWrite(std::uint32_t parameter) = 0;
};
