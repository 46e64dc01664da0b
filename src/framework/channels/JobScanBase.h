// Looks for the devices below a channel. The frame gets the result, unless it cancels the scan.
#pragma once

#include "framework/base/FdtEnumerations.h"
#include "framework/channels/CommonJobBase.h"

#include <atomic>
#include <vector>

class IDTMNotification;

class CJobScanBase : public CCommonJobBase
{
public:
    void Execute() final;
    void SendResponse() final;

    // The scan that this job handler runs, if it has this reference and can be cancelled. It then answers nothing.
    static bool CancelScan(const IJobEnvironment& environment, std::u16string_view reference);

protected:
    struct ScanAddressRange
    {
        Text begin;
        Text end; // Empty if the request names none.
    };

    CJobScanBase(IJobEnvironment& environment, IDTMNotification* notification)
        : CCommonJobBase(environment),
          m_notification(notification)
    {
    }

    // `request` is empty for a scan of everything. Throws CBaseException for an empty reference or a bad request.
    void InitializeBase(std::u16string_view reference, std::u16string_view request, bool isCancelable);

    void Finish(std::u16string_view response); // By DoExecute; a cancelled scan is dropped here.

    bool IsCancelable() const { return m_isCancelable; }
    bool IsCanceled() const { return m_isCanceled; }
    const Text& GetCommunicationReference() const { return m_reference; }
    const Text& GetBusCategory() const { return m_busCategory; }
    ScanMode GetScanMode() const { return m_mode; }
    const std::vector<ScanAddressRange>& GetAddressRanges() const { return m_ranges; }

private:
    virtual void DoExecute() = 0; // Looks at IsCanceled now and then.
    void ParseScanRequest(std::u16string_view request);

    class Running; // Its registration as a running scan.

    IDTMNotification* const m_notification;
    Text m_reference;
    Text m_busCategory;
    ScanMode m_mode = ScanMode::None;
    std::vector<ScanAddressRange> m_ranges;
    bool m_isCancelable = false;
    std::atomic<bool> m_isCanceled = false; // Set under the scan lock.
    Text m_response;
};
