// A job that scans a channel for devices and sends the result to the frame. The frame can cancel the scan.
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

    // Cancels a running scan. The frame then receives no result for it. Returns false if the scan is not running or
    // cannot be cancelled.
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

    // `request` can limit the scan to certain addresses, and is empty if there is no limit. Throws CBaseException if
    // `request` is invalid or `reference` is empty.
    void InitializeBase(std::u16string_view reference, std::u16string_view request, bool isCancelable);

    // DoExecute() must call this with the result of the scan, which is then sent to the frame. If the scan has been
    // cancelled, nothing is sent.
    void Finish(std::u16string_view response);

    bool IsCancelable() const { return m_isCancelable; }
    bool IsCanceled() const { return m_isCanceled; }
    const Text& GetCommunicationReference() const { return m_scanReference; }
    const Text& GetBusCategory() const { return m_busCategory; }
    ScanMode GetScanMode() const { return m_mode; }
    const std::vector<ScanAddressRange>& GetAddressRanges() const { return m_addressRanges; }

private:
    virtual void DoExecute() = 0; // Runs the scan. Check IsCanceled() regularly and return as soon as it is true.
    void ParseScanRequest(std::u16string_view request);

    class ScanRegistration; // Keeps this scan on the list that CancelScan() searches.

    IDTMNotification* const m_notification;
    Text m_scanReference;
    Text m_busCategory;
    ScanMode m_mode = ScanMode::Unspecified;
    std::vector<ScanAddressRange> m_addressRanges;
    bool m_isCancelable = false;
    // Lock ScanRegistration::GetMutex() before changing this, so that a scan cannot finish while it is being cancelled.
    // It can be read without the lock.
    std::atomic<bool> m_isCanceled = false;
    Text m_response;
};
