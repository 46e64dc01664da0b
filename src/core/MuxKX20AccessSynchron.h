// Sends HART commands to one instrument behind the multiplexer, and waits for the responses.
#pragma once

#include "core/HartLongAddress.h"
#include "framework/communication/HartAccess.h"

class CMuxKX20CommProvider;

class CMuxKX20AccessSynchron final : public CHartAccess
{
public:
    void SetCommProvider(CMuxKX20CommProvider& provider);

    void Connect(std::u16string_view tag, const HartLongAddress& address, std::u16string_view systemTag,
                 const SchemaVersion& version = {});
    bool IsConnected() const; // Throws CBaseException if SetCommProvider() has not been called.

private:
    Text BuildConnectRequest(const SchemaVersion& version) const override;

    CMuxKX20CommProvider* m_provider = nullptr;
    Text m_tag;
    HartLongAddress m_address{};
    Text m_systemTag;
};
