// A job that scans a channel for devices and reports the devices to the frame application.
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

    // Cancels a running scan. Returns false if the scan is not running or cannot be cancelled.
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

    // `request` contains the scan options as XML, or is empty. Throws CBaseException if an argument is invalid.
    void InitializeBase(std::u16string_view reference, std::u16string_view request, bool isCancelable);

    // Sends `response`, unless the scan has been cancelled. DoExecute() must call this function.
    void Finish(std::u16string_view response);

    bool IsCancelable() const { return m_isCancelable; }
    bool IsCanceled() const { return m_isCanceled; }
    const Text& GetCommunicationReference() const { return m_scanReference; }
    const Text& GetBusCategory() const { return m_busCategory; }
    ScanMode GetScanMode() const { return m_mode; }
    const std::vector<ScanAddressRange>& GetAddressRanges() const { return m_addressRanges; }

private:
    virtual void DoExecute() = 0; // Runs the scan. Must return soon after IsCanceled() becomes true.
    void ParseScanRequest(std::u16string_view request);

    class ScanRegistration; // Keeps this scan on the list that CancelScan() searches.

    IDTMNotification* const m_notification;
    Text m_scanReference;
    Text m_busCategory;
    ScanMode m_mode = ScanMode::Unspecified;
    std::vector<ScanAddressRange> m_addressRanges;
    bool m_isCancelable = false;

    // Lock ScanRegistration::GetMutex() before writing, so that a scan cannot finish while it is being cancelled.
    std::atomic<bool> m_isCanceled = false;
    Text m_response;
};
