// Sends individual HART commands and waits for the responses. Must be used on the command worker thread.
#pragma once

#include "framework/communication/HARTStatus.h"
#include "platform/Text.h"

struct CCommandIdentifier;

class IHARTCommunication
{
public:
    virtual ~IHARTCommunication() = default;

    // Retries while the device is busy, and shows a message if the device rejects the command. Throws CBaseException if
    // the device does not respond.
    virtual HARTStatus ExecuteCommand(const CCommandIdentifier& identifier) = 0;

    // Pass true to turn off the messages that ExecuteCommand shows when the device rejects a command.
    virtual void SuppressResponseCodeAnalysis(bool isSuppressed) = 0;

    // Sends the command once, and shows no message if the device rejects it. Returns the response data as a hexadecimal
    // string.
    virtual Text ExecuteCommandData(const CCommandIdentifier& identifier, HARTStatus& status) = 0;
};
