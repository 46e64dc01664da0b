// Takes one request of a child to its device, and the answer back.
#pragma once

#include "framework/channels/CommonJobBase.h"

class CJobTransactionBase : public CConnectedJobBase
{
public:
    void SendResponse() final;

protected:
    using CConnectedJobBase::CConnectedJobBase;
};
