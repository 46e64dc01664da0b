// Ends the connection of a child. The last one on a loop also ends that to the instrument.
#pragma once

#include "framework/channels/JobDisconnectBase.h"

class CMuxKX20Communication;
class DeviceInfo;

class CHARTDisconnectJob final : public CJobDisconnectBase
{
public:
    CHARTDisconnectJob(IJobEnvironment& environment, CMuxKX20Communication& communication)
        : CJobDisconnectBase(environment),
          m_communication(communication)
    {
    }

    // Throws CBaseException for a request that cannot be answered.
    void Initialize(std::u16string_view invokeId, std::u16string_view request, std::int32_t loop);

private:
    void DoExecute(IConnection& connection) override;
    void DisconnectInstrument(DeviceInfo& instrument) const;
    std::size_t CountConnectionsLike(const IConnection& connection) const; // That are not about to end.

    CMuxKX20Communication& m_communication;
    std::int32_t m_loop = 0;
};
