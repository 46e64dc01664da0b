// A job that closes a child DTM's connection.
#pragma once

#include "framework/channels/CommonJobBase.h"

class CJobDisconnectBase : public CConnectedJobBase
{
public:
    void SendResponse() final; // Needs the connection, so DoExecute() must keep it in the connection list.

protected:
    using CConnectedJobBase::CConnectedJobBase;
};
