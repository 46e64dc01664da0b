// Closes a child's connection. It stays open until the child has its answer.
#pragma once

#include "framework/channels/CommonJobBase.h"

class CJobDisconnectBase : public CConnectedJobBase
{
public:
    void SendResponse() final;

protected:
    using CConnectedJobBase::CConnectedJobBase;
};
