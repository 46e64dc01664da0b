// A job that searches a channel for devices. The frame receives the result, unless it cancels the scan.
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

    // Cancels a running scan, so that the frame receives no result. `environment` is the job handler that runs the
    // scan, and `reference` identifies the scan. Returns false if there is no such scan, or if it cannot be cancelled.
    static bool CancelScan(const IJobEnvironment& environment, std::u16string_view reference);

protected:
    struct ScanAddressRange
    {
        Text begin;
        Text end; // Empty if the request contains only the first address.
    };

    CJobScanBase(IJobEnvironment& environment, IDTMNotification* notification)
        : CCommonJobBase(environment),
          m_notification(notification)
    {
    }

    // `request` is an XML document that can limit the scan to certain addresses. It may be empty. Throws CBaseException
    // if `reference` is empty or `request` is invalid.
    void InitializeBase(std::u16string_view reference, std::u16string_view request, bool isCancelable);

    // Sends `response` to the frame, on another thread, unless the scan has been cancelled. DoExecute() must call this
    // function when the result of the scan is available.
    void Finish(std::u16string_view response);

    bool IsCancelable() const { return m_isCancelable; }
    bool IsCanceled() const { return m_isCanceled; }
    const Text& GetCommunicationReference() const { return m_scanReference; }
    const Text& GetBusCategory() const { return m_busCategory; }
    ScanMode GetScanMode() const { return m_mode; }
    const std::vector<ScanAddressRange>& GetAddressRanges() const { return m_addressRanges; }

private:
    virtual void DoExecute() = 0; // Must call IsCanceled() regularly, and return early if it returns true.
    void ParseScanRequest(std::u16string_view request);

    class ScanRegistration; // Registers this scan, so that CancelScan() can find it.

    IDTMNotification* const m_notification;
    Text m_scanReference;
    Text m_busCategory;
    ScanMode m_mode = ScanMode::Unspecified;
    std::vector<ScanAddressRange> m_addressRanges;
    bool m_isCancelable = false;
    std::atomic<bool> m_isCanceled = false; // Changed only while ScanRegistration::GetMutex() is locked.
    Text m_response;
};
