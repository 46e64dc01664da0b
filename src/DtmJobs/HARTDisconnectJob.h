// Handles a disconnect request from a child DTM. The instrument stays connected while other child DTMs use it.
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

    // Counts the other connections to the same instrument, except those that are being closed.
    std::size_t CountOtherConnections(const IConnection& connection) const;

    CMuxKX20Communication& m_communication;
    std::int32_t m_loop = 0;
};
