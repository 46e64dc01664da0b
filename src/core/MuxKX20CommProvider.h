// The connection to one instrument behind the multiplexer. Opening or losing it does not make the DTM go online or
// offline; only the connection to the multiplexer (CCommunicationProvider) does.
#pragma once

#include "framework/communication/ParentConnection.h"

class CMuxKX20CommProvider final : public CParentConnection
{
public:
    ~CMuxKX20CommProvider() { StopEventThread(); }

    bool IsConnected() const { return IsActive() && GetConnectionState() == ProviderState::Connected; }
};
