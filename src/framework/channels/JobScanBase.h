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

    // Cancels a running scan, so that the frame receives no result. Returns false if the scan is not running or cannot
    // be cancelled.
    static bool CancelScan(const IJobEnvironment& environment, std::u16string_view reference);

protected:
    struct ScanAddressRange
    {
        Text begin;
        Text end; // Empty if the request contains no end address.
    };

    CJobScanBase(IJobEnvironment& environment, IDTMNotification* notification)
        : CCommonJobBase(environment),
          m_notification(notification)
    {
    }

    // `request` may be empty, or limit the scan to certain addresses. Throws CBaseException if `reference` is empty or
    // `request` is invalid.
    void InitializeBase(std::u16string_view reference, std::u16string_view request, bool isCancelable);

    // DoExecute() must pass the result of the scan to this function. The frame receives the result, unless the scan has
    // been cancelled.
    void Finish(std::u16string_view response);

    bool IsCancelable() const { return m_isCancelable; }
    bool IsCanceled() const { return m_isCanceled; }
    const Text& GetCommunicationReference() const { return m_scanReference; }
    const Text& GetBusCategory() const { return m_busCategory; }
    ScanMode GetScanMode() const { return m_mode; }
    const std::vector<ScanAddressRange>& GetAddressRanges() const { return m_addressRanges; }

private:
    virtual void DoExecute() = 0; // Must return early once IsCanceled() returns true.
    void ParseScanRequest(std::u16string_view request);

    class ScanRegistration; // Registers this scan, so that CancelScan() can find it.

    IDTMNotification* const m_notification;
    Text m_scanReference;
    Text m_busCategory;
    ScanMode m_mode = ScanMode::Unspecified;
    std::vector<ScanAddressRange> m_addressRanges;
    bool m_isCancelable = false;
    // Hold ScanRegistration::GetMutex() while changing this, so that a scan cannot finish while it is being cancelled.
    // Reading needs no lock.
    std::atomic<bool> m_isCanceled = false;
    Text m_response;
};
