// Connects a child to the instrument on the loop of its channel. If the loop is unknown it is scanned first.
#pragma once

#include "framework/channels/JobConnectBase.h"

class CMuxKX20Communication;
class DeviceInfo;

// On each connection of a child: the loop that it leads to, and the long address of the instrument that was there.
inline constexpr std::u16string_view c_loopProperty = u"ConnectionLoopNumber";
inline constexpr std::u16string_view c_instrumentProperty = u"ConnectionInstrument";

// The instrument that a connection was opened to. Null if it is gone, also if another one has taken its place.
std::shared_ptr<DeviceInfo> FindInstrument(const CMuxKX20Communication& multiplexer, std::int32_t loop,
                                           const IConnection& connection);

class CHARTConnectJob final : public CJobConnectBase
{
public:
    CHARTConnectJob(IJobEnvironment& environment, CMuxKX20Communication& communication)
        : CJobConnectBase(environment),
          m_communication(communication)
    {
    }

    // Throws CBaseException for a request that cannot be answered.
    void Initialize(std::u16string_view invokeId, std::u16string_view request, IFdtCommunicationEvents* callback,
                    std::int32_t loop);

private:
    void DoExecute(SchemaVersion& parentVersion) override;
    bool ConnectInstrument(std::uint8_t& preambles);

    CMuxKX20Communication& m_communication;
    std::uint8_t m_shortAddress = 0;
    std::int32_t m_loop = 0;
};
