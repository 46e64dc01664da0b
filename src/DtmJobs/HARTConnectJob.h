// Handles a connect request from a child DTM, which wants to communicate with the instrument on its channel. If no
// instrument is known on the channel's loop, the job scans the loop first.
#pragma once

#include "framework/channels/JobConnectBase.h"

class CMuxKX20Communication;
class DeviceInfo;

// The names of two connection properties: the number of the loop, and the long address of the instrument.
inline constexpr std::u16string_view c_loopNumberProperty = u"ConnectionLoopNumber";
inline constexpr std::u16string_view c_instrumentAddressProperty = u"ConnectionInstrument";

// Returns the instrument for which the connection was opened. Returns null if this instrument is no longer on the loop,
// for example because a different instrument has replaced it.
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
    bool ConnectInstrument(std::uint8_t& preambles);

    CMuxKX20Communication& m_communication;
    std::uint8_t m_shortAddress = 0;
    std::int32_t m_loop = 0;
};
