// A job that closes the connection of a child DTM. The connection stays in the connection list until SendResponse(),
// because the response is sent through the connection.
#pragma once

#include "framework/channels/CommonJobBase.h"

class CJobDisconnectBase : public CConnectedJobBase
{
public:
    void SendResponse() final;

protected:
    using CConnectedJobBase::CConnectedJobBase;
};
