// Connects a child to the instrument on the loop of its channel. If the loop is unknown it is scanned first.
#pragma once

#include "framework/channels/JobConnectBase.h"

class CMuxKX20Communication;

// On each connection of a child: the loop that it leads to.
inline constexpr std::u16string_view c_loopProperty = u"ConnectionLoopNumber";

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
