// The connection to one instrument behind the multiplexer. Whether the DTM is online depends only on the connection to
// the multiplexer itself (CCommunicationProvider).
#pragma once

#include "framework/communication/ParentConnection.h"

class CMuxKX20CommProvider final : public CParentConnection
{
public:
    ~CMuxKX20CommProvider() { StopEventThread(); }

    bool IsConnected() const { return IsActive() && GetConnectionState() == ProviderState::Connected; }
};
