// Exchanges single HART commands with the device. Must be called on the command worker, like ICommunication.
#pragma once

#include "framework/communication/HARTStatus.h"
#include "platform/Text.h"

struct CCommandIdentifier;

class IHARTCommunication
{
public:
    virtual ~IHARTCommunication() = default;

    // Sends the command and repeats it while the device is busy. Shows the meaning of an error response to the user,
    // unless this was disabled with SuppressResponseCodeAnalysis. Throws CBaseException if the device does not respond.
    virtual HARTStatus ExecuteCommand(const CCommandIdentifier& identifier) = 0;
    virtual void SuppressResponseCodeAnalysis(bool isSuppressed) = 0;

    // Sends the command only once and does not analyse the response code. Returns the response data as a hexadecimal
    // string. Throws CBaseException if the device does not respond.
    virtual Text ExecuteCommandData(const CCommandIdentifier& identifier, HARTStatus& status) = 0;
};
