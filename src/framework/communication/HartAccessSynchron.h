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
    void SetAddress(std::u16string_view tag, std::uint8_t shortAddress); // For the next connect. Any thread.
    void ConnectWithStoredData(); // The version may be lower than the stored one since an earlier connect.
    void Connect(std::u16string_view tag, std::uint8_t shortAddress, std::u16string_view systemTag,
                 const SchemaVersion& version = {});

    // Keeps others off the connection during a series of calls; once Release for each that was obtained.
    bool ObtainOwnership(std::chrono::milliseconds longest);
    void ReleaseOwnership();

    bool IsConnected() const;
    std::uint32_t GetConnectCount() const { return m_connectCount; } // With each one another device may answer.

private:
    Text BuildConnectRequest(const SchemaVersion& version) const override;
    CCommunicationProvider& Provider(const SourceLocation& here) const;

    CCommunicationProvider* m_provider = nullptr;
    Text m_systemTag;
    SchemaVersion m_wanted;
    std::uint32_t m_connectCount = 0;

    mutable std::mutex m_mutex; // Guards all below.
    Text m_tag;
    std::uint8_t m_shortAddress = 0;
};
