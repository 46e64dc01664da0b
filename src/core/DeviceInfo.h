// A field instrument behind the multiplexer, and the connection to that instrument.
#pragma once

#include "core/MuxKX20AccessSynchron.h"
#include "core/MuxKX20CommProvider.h"

#include <chrono>

class IDTMStatus;
class IFdtInterfaceAccess;

struct InstrumentIdentity
{
    HartLongAddress address;
    Text manufacturerName;   // Empty if the HART database does not contain the manufacturer.
    Text deviceTypeName;     // Empty if the HART database does not contain the device type.
    std::uint8_t loop = 255; // Counted from 0. 255 means that the loop is not known yet.
    std::uint8_t pollingAddress = 0;
    std::uint8_t preambleCount = 5;
    std::uint8_t softwareRevision = 0;
    Text hardwareRevision = {}; // For example "1.3".
    std::uint8_t universalCommandRevision = 0;
    Text tag = {}; // 8 characters, padded with spaces.
    std::uint32_t deviceId = 0;
    std::uint8_t deviceRevision = 0;
    std::uint8_t deviceFlags = 0;
};

// Not thread-safe. While the command worker is running, other threads must use a copy of the base class,
// InstrumentIdentity.
class DeviceInfo : public InstrumentIdentity
{
public:
    explicit DeviceInfo(InstrumentIdentity identity) : InstrumentIdentity(std::move(identity)) {}
    DeviceInfo(const DeviceInfo&) = delete;
    DeviceInfo& operator=(const DeviceInfo&) = delete;
    ~DeviceInfo() { CloseConnection(); }

    void EnsureConnected(IDTMStatus& status, const IFdtInterfaceAccess& interfaceAccess); // Throws CBaseException.
    bool IsConnected() const { return m_connection.IsConnected(); }
    CMuxKX20AccessSynchron& GetHartAccess() { return m_hartAccess; }

    // Returns false on timeout. If `timeout` is 0, aborts the connection without waiting. Thread-safe only if `timeout`
    // is 0.
    bool CloseConnection(std::chrono::milliseconds timeout = c_disconnectTimeout) noexcept;
    static constexpr std::chrono::milliseconds c_disconnectTimeout{3000};

private:
    CMuxKX20CommProvider m_connection;
    CMuxKX20AccessSynchron m_hartAccess;
};
