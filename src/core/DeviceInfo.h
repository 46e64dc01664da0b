// An instrument on a loop of the multiplexer: what it says of itself, and the connection to it. The connection is
// opened when somebody first needs it. The command worker and, at the end, the shutdown thread use it, one at a time;
// others get copies of the identity.
#pragma once

#include "core/MuxKX20AccessSynchron.h"
#include "core/MuxKX20CommProvider.h"

#include <chrono>

class IDTMStatus;
class IFdtInterfaceAccess;

struct InstrumentIdentity
{
    HartLongAddress address;
    Text manufacturerName; // Empty if the HART database does not know it, like the next one.
    Text deviceTypeName;
    std::uint8_t loop = 255; // From 0. 255: none.
    std::uint8_t pollingAddress = 0;
    std::uint8_t preambles = 5;
    std::uint8_t softwareRevision = 0;
    Text hardwareRevision = {}; // "1.3"
    std::uint8_t universalRevision = 0;
    Text tag = {}; // 8 characters, with trailing blanks.
    std::uint32_t deviceId = 0;
    std::uint8_t deviceRevision = 0;
    std::uint8_t flags = 0;
};

class DeviceInfo : public InstrumentIdentity
{
public:
    explicit DeviceInfo(InstrumentIdentity identity) : InstrumentIdentity(std::move(identity)) {}
    DeviceInfo(const DeviceInfo&) = delete;
    DeviceInfo& operator=(const DeviceInfo&) = delete;
    ~DeviceInfo() { CloseConnection(); }

    void EnsureConnected(IDTMStatus& status, const IFdtInterfaceAccess& access); // Throws CBaseException.
    bool IsConnected() const { return m_provider.IsConnected(); }
    CMuxKX20AccessSynchron& GetAccess() { return m_access; }

    // Ends whoever waits for the instrument. The parent is asked first, and gets so long for its answer; without any
    // time it is only told. False if it did not answer.
    bool CloseConnection(std::chrono::milliseconds longest = c_longestDisconnect) noexcept;
    static constexpr std::chrono::milliseconds c_longestDisconnect{3000};

private:
    CMuxKX20CommProvider m_provider;
    CMuxKX20AccessSynchron m_access;
};
