// Sends individual HART commands to the device. Call these functions only on the command worker thread, because they
// wait for the device to respond.
#pragma once

#include "framework/communication/HARTStatus.h"
#include "platform/Text.h"

struct CCommandIdentifier;

class IHARTCommunication
{
public:
    virtual ~IHARTCommunication() = default;

    // Sends the command, and retries while the device is busy. If the device rejects the command, a message tells the
    // user why. Throws CBaseException if the device does not respond.
    virtual HARTStatus ExecuteCommand(const CCommandIdentifier& identifier) = 0;

    // While `isSuppressed` is true, ExecuteCommand shows no messages about rejected commands.
    virtual void SuppressResponseCodeAnalysis(bool isSuppressed) = 0;

    // Sends the command without retries, and shows no message if the device rejects it. Returns the response data as a
    // hexadecimal string. Throws CBaseException if the device does not respond.
    virtual Text ExecuteCommandData(const CCommandIdentifier& identifier, HARTStatus& status) = 0;
};
