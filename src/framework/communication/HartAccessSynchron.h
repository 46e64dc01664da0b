// Blocking HART communication with the DTM's own device.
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
    void SetAddress(std::u16string_view tag, std::uint8_t shortAddress); // Used by the next connect. Thread-safe.

    // Connects with the data from SetConnectData and SetAddress. Each connect replaces the stored version with the
    // version that was actually used, which may be lower.
    void ConnectWithStoredData();
    void Connect(std::u16string_view tag, std::uint8_t shortAddress, std::u16string_view systemTag,
                 const SchemaVersion& version = {});

    // ObtainOwnership reserves the connection for the calling thread, for example for a series of commands. It returns
    // false after a timeout. ReleaseOwnership must be called once for each successful call of ObtainOwnership.
    bool ObtainOwnership(std::chrono::milliseconds timeout);
    void ReleaseOwnership();

    bool IsConnected() const;

    // Returns the number of successful connects. If it has changed, the connection may lead to a different device.
    std::uint32_t GetConnectCount() const { return m_connectCount; }

private:
    Text BuildConnectRequest(const SchemaVersion& version) const override;
    CCommunicationProvider& GetProvider(const SourceLocation& here) const;

    CCommunicationProvider* m_provider = nullptr;
    Text m_systemTag;
    SchemaVersion m_requestedVersion;
    std::uint32_t m_connectCount = 0;

    mutable std::mutex m_mutex; // Guards the members below.
    Text m_tag;
    std::uint8_t m_shortAddress = 0;
};
