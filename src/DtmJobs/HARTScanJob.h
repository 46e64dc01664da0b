// Handles the frame application's request to scan a channel: searches the loop for an instrument and reports the
// result.
#pragma once

#include "framework/channels/JobScanBase.h"

class CMuxKX20Communication;
struct InstrumentIdentity;

class CHARTScanJob final : public CJobScanBase
{
public:
    CHARTScanJob(IJobEnvironment& environment, IDTMNotification& notification, CMuxKX20Communication& communication)
        : CJobScanBase(environment, &notification),
          m_notification(notification),
          m_communication(communication)
    {
    }

    // `request` contains the scan options as XML, or is empty. Throws CBaseException if `reference` is empty or if the
    // XML is invalid.
    void Initialize(std::u16string_view reference, std::u16string_view request, std::int32_t loop);

    void Drop() override;

private:
    void DoExecute() override;
    void ScanLoop();
    void SignalScanEnd(std::u16string_view textKey) const;

    IDTMNotification& m_notification;
    CMuxKX20Communication& m_communication;
    std::int32_t m_loop = 0;
};
