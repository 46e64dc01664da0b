// The commands by which parameters are read and written.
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

    // Reads what the command that writes a parameter carries along, unless the device has just sent it. A failure is
    // logged, shown to the user and thrown as CBaseException.
    virtual void ReadCompanions(std::uint32_t parameter) = 0;

    // With the methods that run around each parameter of the command.
    virtual void ExecuteReadCommand(const CCommandIdentifier& identifier) = 0;
    virtual void ExecuteWriteCommand(const CCommandIdentifier& identifier) = 0;

    // Throws CBaseException if no command does it. The index values of the command are set in the active store.
    virtual CCommandIdentifier GetCommandIdentifierForParameterRead(std::uint32_t parameter) = 0;
    virtual CCommandIdentifier GetCommandIdentifierForParameterWrite(std::uint32_t parameter) = 0;
};
