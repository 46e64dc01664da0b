// The connection to one instrument on a loop of the multiplexer. Opening or closing this connection does not change the
// state of the DTM.
#pragma once

#include "framework/communication/ParentConnection.h"

class CMuxKX20CommProvider final : public CParentConnection
{
public:
    ~CMuxKX20CommProvider() { Stop(); }

    bool IsConnected() const { return IsActive() && GetConnectionState() == ProviderState::Connected; }
};
