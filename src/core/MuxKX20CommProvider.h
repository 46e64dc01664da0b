// The connection to one instrument behind the multiplexer. Does not affect the DTM's online state.
#pragma once

#include "framework/communication/ParentConnection.h"

class CMuxKX20CommProvider final : public CParentConnection
{
public:
    ~CMuxKX20CommProvider() { StopEventThread(); }

    bool IsConnected() const { return IsActive() && GetConnectionState() == ProviderState::Connected; }
};
