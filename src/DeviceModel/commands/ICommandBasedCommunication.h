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

    // A write command can contain several parameters. Call this before WriteParameter(), otherwise the command could
    // overwrite the other parameters in the device with old values. Throws CBaseException if a read fails.
    virtual void ReadParametersOfWriteCommand(std::uint32_t parameter) = 0;

    // Both functions send the command. They also run the device methods that are attached to the command's parameters
    // (see IParameterAction).
    virtual void ExecuteReadCommand(const CCommandIdentifier& identifier) = 0;
    virtual void ExecuteWriteCommand(const CCommandIdentifier& identifier) = 0;

    // Both functions return the command for a parameter, or throw CBaseException if there is none. They also change the
    // active parameter store: they set the command's array indexes and, before a write, apply the user's changes.
    virtual CCommandIdentifier GetCommandIdentifierForParameterRead(std::uint32_t parameter) = 0;
    virtual CCommandIdentifier GetCommandIdentifierForParameterWrite(std::uint32_t parameter) = 0;
};
