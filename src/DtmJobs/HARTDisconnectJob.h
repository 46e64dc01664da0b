// Handles a disconnect request from a child DTM. Disconnects from the instrument if no other child DTM is using it.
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

    // Throws CBaseException if the request is invalid or the connection is not open.
    void Initialize(std::u16string_view invokeId, std::u16string_view request, std::int32_t loop);

private:
    void DoExecute(IConnection& connection) override;
    void DisconnectInstrument(DeviceInfo& instrument) const;

    // Returns the number of other connections to the instrument of `connection`. Connections that are being closed
    // don't count.
    std::size_t CountOtherConnections(const IConnection& connection) const;

    CMuxKX20Communication& m_communication;
    std::int32_t m_loop = 0;
};
