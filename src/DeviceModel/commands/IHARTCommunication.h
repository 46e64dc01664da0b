// Exchanges single HART commands with the device, on the thread that reads and writes parameters.
#pragma once

#include "framework/communication/HARTStatus.h"
#include "platform/Text.h"

struct CCommandIdentifier;

class IHARTCommunication
{
public:
    virtual ~IHARTCommunication() = default;

    // Asks a busy device again, and tells the user what a response code means. Throws CBaseException if there is no
    // answer.
    virtual HARTStatus ExecuteCommand(const CCommandIdentifier& identifier) = 0;
    virtual void SuppressResponseCodeAnalysis(bool isSuppressed) = 0;

    // One exchange and nothing around it. Returns the response data as a hexadecimal text.
    virtual Text ExecuteCommandData(const CCommandIdentifier& identifier, HARTStatus& status) = 0;
};
