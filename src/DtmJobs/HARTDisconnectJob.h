// Ends the connection of a child. The last one on a loop also ends that to the instrument.
#pragma once

#include "DtmJobs/JobHandler.h"
#include "framework/channels/JobDisconnectBase.h"

class DeviceInfo;

class CHARTDisconnectJob final : public CJobDisconnectBase
{
public:
    CHARTDisconnectJob(IJobEnvironment& environment, const CJobHandler::Dtm& dtm)
        : CJobDisconnectBase(environment),
          m_dtm(dtm)
    {
    }

    // Throws CBaseException for a request that cannot be answered.
    void Initialize(std::u16string_view invokeId, std::u16string_view request, std::int32_t loop);

private:
    void DoExecute(IConnection& connection) override;
    void DisconnectInstrument(DeviceInfo& instrument) const;
    std::size_t CountConnectionsOnLoop() const; // That are not about to end.

    const CJobHandler::Dtm& m_dtm;
    std::int32_t m_loop = 0;
};
