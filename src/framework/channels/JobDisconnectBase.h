// Closes the connection of a child DTM. The connection stays in the connection list until SendResponse(), which still
// needs the connection.
#pragma once

#include "framework/channels/CommonJobBase.h"

class CJobDisconnectBase : public CConnectedJobBase
{
public:
    void SendResponse() final;

protected:
    using CConnectedJobBase::CConnectedJobBase;
};
