// A job that sends a child DTM's request to the device and returns the device's response.
#pragma once

#include "framework/channels/CommonJobBase.h"

class CJobTransactionBase : public CConnectedJobBase
{
public:
    void SendResponse() final;

protected:
    using CConnectedJobBase::CConnectedJobBase;
};
