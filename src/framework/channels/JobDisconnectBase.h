// A job that closes a child DTM's connection. The connection stays in the connection list until SendResponse(), which
// needs the connection's callback to reach the child DTM.
#pragma once

#include "framework/channels/CommonJobBase.h"

class CJobDisconnectBase : public CConnectedJobBase
{
public:
    void SendResponse() final;

protected:
    using CConnectedJobBase::CConnectedJobBase;
};
