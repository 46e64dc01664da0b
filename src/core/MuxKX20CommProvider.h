// The connection to one instrument behind the multiplexer. Unlike the connection to the multiplexer itself
// (CCommunicationProvider), it does not affect the state of the DTM.
#pragma once

#include "framework/communication/ParentConnection.h"

class CMuxKX20CommProvider final : public CParentConnection
{
public:
    ~CMuxKX20CommProvider() { StopEventThread(); }

    bool IsConnected() const { return IsActive() && GetConnectionState() == ProviderState::Connected; }
};
