// A job that closes the connection of a child DTM. SendResponse() removes the connection from the connection list, not
// Execute(), because the response is sent through the connection.
#pragma once

#include "framework/channels/CommonJobBase.h"

class CJobDisconnectBase : public CConnectedJobBase
{
public:
    void SendResponse() final;

protected:
    using CConnectedJobBase::CConnectedJobBase;
};
