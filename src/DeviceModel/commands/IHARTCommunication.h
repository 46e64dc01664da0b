// Sends individual HART commands and waits for the responses. Must be used on the command worker thread.
#pragma once

#include "framework/communication/HARTStatus.h"
#include "platform/Text.h"

struct CCommandIdentifier;

class IHARTCommunication
{
public:
    virtual ~IHARTCommunication() = default;

    // Shows a message if the device rejects the command. Throws CBaseException if the device does not respond.
    virtual HARTStatus ExecuteCommand(const CCommandIdentifier& identifier) = 0;

    // Pass true to turn off the messages about rejected commands.
    virtual void SuppressResponseCodeAnalysis(bool isSuppressed) = 0;

    // Returns the response data as hexadecimal text. Unlike ExecuteCommand(), does not retry if the device is busy, and
    // shows no message if the device rejects the command.
    virtual Text ExecuteCommandData(const CCommandIdentifier& identifier, HARTStatus& status) = 0;
};
