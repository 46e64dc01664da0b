#pragma once

#include "framework/channels/CommonJobBase.h"

class CJobDisconnectBase : public CConnectedJobBase
{
public:
    // Removes the connection from the connection list, and sends the response to the child DTM. If DoExecute() has
    // already removed the connection, no response is sent.
    void SendResponse() final;

protected:
    using CConnectedJobBase::CConnectedJobBase;
};
