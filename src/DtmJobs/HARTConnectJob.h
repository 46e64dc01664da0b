// Opens a connection between a child DTM and its instrument.
#pragma once

#include "framework/channels/JobConnectBase.h"

class CMuxKX20Communication;
class DeviceInfo;

// The names of connection properties.
inline constexpr std::u16string_view c_loopNumberProperty = u"ConnectionLoopNumber";
inline constexpr std::u16string_view c_instrumentAddressProperty = u"ConnectionInstrument";

// Returns null if the connected instrument has been removed or replaced.
std::shared_ptr<DeviceInfo> FindConnectedInstrument(const CMuxKX20Communication& multiplexer, std::int32_t loop,
                                                    const IConnection& connection);

class CHARTConnectJob final : public CJobConnectBase
{
public:
    CHARTConnectJob(IJobEnvironment& environment, CMuxKX20Communication& communication)
        : CJobConnectBase(environment),
          m_communication(communication)
    {
    }

    // Throws CBaseException if the request is invalid.
    void Initialize(std::u16string_view invokeId, std::u16string_view request, IFdtCommunicationEvents* callback,
                    std::int32_t loop);

private:
    void DoExecute(SchemaVersion& parentVersion) override;
    bool ConnectInstrument(std::uint8_t& preambleCount);

    CMuxKX20Communication& m_communication;
    std::uint8_t m_shortAddress = 0;
    std::int32_t m_loop = 0;
};
