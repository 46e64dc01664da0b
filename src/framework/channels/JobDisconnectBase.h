// Closes a child DTM's connection. Only SendResponse() removes it from the connection list, because the response is
// sent through the connection's callback.
#pragma once

#include "framework/channels/CommonJobBase.h"

class CJobDisconnectBase : public CConnectedJobBase
{
public:
    void SendResponse() final;

protected:
    using CConnectedJobBase::CConnectedJobBase;
};
