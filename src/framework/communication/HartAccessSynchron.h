// Sends HART commands to the DTM's own device, the multiplexer, and waits for the responses.
#pragma once

#include "framework/communication/HartAccess.h"

#include <mutex>

class CCommunicationProvider;

class CHartAccessSynchron final : public CHartAccess
{
public:
    void SetCommProvider(CCommunicationProvider& provider);

    void SetConnectData(std::u16string_view tag, std::uint8_t shortAddress, std::u16string_view systemTag,
                        const SchemaVersion& version = {});
    void SetAddress(std::u16string_view tag, std::uint8_t shortAddress); // Used for the next connection. Thread-safe.

    // Connects with the values from SetConnectData() and SetAddress().
    void ConnectWithStoredData();

    void Connect(std::u16string_view tag, std::uint8_t shortAddress, std::u16string_view systemTag,
                 const SchemaVersion& version = {});

    // Reserves the connection for this thread. Call ReleaseOwnership() once for each successful call.
    bool ObtainOwnership(std::chrono::milliseconds timeout);
    void ReleaseOwnership();

    bool IsConnected() const;

    // If this count has changed, the current connection may be to a different device.
    std::uint32_t GetConnectCount() const { return m_connectCount; }

private:
    Text BuildConnectRequest(const SchemaVersion& version) const override;
    CCommunicationProvider& GetMuxConnection(const SourceLocation& here) const;

    CCommunicationProvider* m_muxConnection = nullptr;
    Text m_systemTag;

    // The FDT version for the next connect request. After connecting, this is the version that was negotiated.
    SchemaVersion m_requestedFdtVersion;
    std::uint32_t m_connectCount = 0;

    mutable std::mutex m_mutex; // Guards the members below.
    Text m_tag;
    std::uint8_t m_shortAddress = 0;
};
