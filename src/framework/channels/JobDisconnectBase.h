// Closes a child DTM's connection. The connection stays in the connection list until SendResponse() removes it, because
// the response needs it.
#pragma once

#include "framework/channels/CommonJobBase.h"

class CJobDisconnectBase : public CConnectedJobBase
{
public:
    void SendResponse() final;

protected:
    using CConnectedJobBase::CConnectedJobBase;
};
