// Connects a child to the instrument on the loop of its channel. If the loop is unknown it is scanned first.
#pragma once

#include "DtmJobs/JobHandler.h"
#include "framework/channels/JobConnectBase.h"

// On each connection of a child: the loop that it leads to.
inline constexpr std::u16string_view c_loopProperty = u"ConnectionLoopNumber";

class CHARTConnectJob final : public CJobConnectBase
{
public:
    CHARTConnectJob(IJobEnvironment& environment, const CJobHandler::Dtm& dtm)
        : CJobConnectBase(environment),
          m_dtm(dtm)
    {
    }

    // Throws CBaseException for a request that cannot be answered.
    void Initialize(std::u16string_view invokeId, std::u16string_view request, IFdtCommunicationEvents* callback,
                    std::int32_t loop);

private:
    void DoExecute(SchemaVersion& parentVersion) override;
    bool ConnectInstrument(std::uint8_t& preambles);

    const CJobHandler::Dtm& m_dtm;
    std::uint8_t m_shortAddress = 0;
    std::int32_t m_loop = 0;
};
