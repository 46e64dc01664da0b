// Finds and sends the commands that read and write parameters. If you only want to read or write a parameter, use
// ICommunication instead.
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

    // Call this before WriteParameter. A write command can contain several parameters, and the others must not change,
    // so this function reads their current values from the device. Throws CBaseException if a read fails.
    virtual void ReadParametersOfWriteCommand(std::uint32_t parameter) = 0;

    // Send the command and also run the device methods that belong to its parameters (see IParameterAction).
    virtual void ExecuteReadCommand(const CCommandIdentifier& identifier) = 0;
    virtual void ExecuteWriteCommand(const CCommandIdentifier& identifier) = 0;

    // Returns the command that reads `parameter`, or throws CBaseException if there is none. Also sets the parameters
    // that select array elements for the command (see CCommandIdentifier).
    virtual CCommandIdentifier GetCommandIdentifierForParameterRead(std::uint32_t parameter) = 0;

    // Like GetCommandIdentifierForParameterRead, but for the command that writes `parameter`. Also applies the user's
    // changes, so that the command sends the new values.
    virtual CCommandIdentifier GetCommandIdentifierForParameterWrite(std::uint32_t parameter) = 0;
};
