// Sends notifications to the frame application. Thread-safe. Unless noted below, errors are not reported to the caller.
#pragma once

#include <cstdint>
#include <string_view>

class IDTMNotification
{
public:
    virtual void SignalParameterChanged() = 0;

    // Asks the frame application to save the data set. Returns true if the frame accepts.
    virtual bool SignalSaveRequest() = 0;
    virtual void SignalFunctionChanged() = 0;
    virtual void SignalFunctionFinished(std::u16string_view invokeId, bool success) = 0;

    // Misspelled on purpose: users search their logs for this name.
    virtual void SingalApplicationClosed(std::u16string_view invokeId) = 0;
    virtual void SignalPreparedToRelease() = 0;
    virtual void SignalScanResponse(std::u16string_view scanReference, std::u16string_view response) = 0;
    virtual void SignalError(std::u16string_view message) = 0; // The frame application shows the message to the user.
    virtual void SignalOnlineStateChanged(bool isOnline) = 0;
    virtual void SignalPreparedToReleaseCommunication() = 0;

    // Set `showProgress` to false in the last report, to close the frame application's progress display.
    virtual void SignalProgress(std::u16string_view title, std::int16_t percent, bool showProgress) = 0;

    // If `success` is true, these functions also record that the data set now matches the data in the device. They may
    // throw CBaseException.
    virtual void SignalUploadFinished(std::u16string_view invokeId, bool success) = 0;
    virtual void SignalDownloadFinished(std::u16string_view invokeId, bool success) = 0;

    // Asks the frame application to print the report of a DTM function.
    virtual void SignalPrint(std::int32_t functionId, bool checkPrintable) = 0;

    // The audit trail is the frame application's record of changes made by users. Call
    // SignalAuditTrailTransaction(true) before the first event, and SignalAuditTrailTransaction(false) after the last.
    virtual bool SignalAuditTrailTransaction(bool start) = 0;
    virtual void SignalAuditTrailEvent(std::u16string_view eventDocument) = 0;

    // Each function sends its own event with both strings to the frame application. The DTM's own explorer view, if
    // open, displays only `second`.
    virtual void SignalExplorerEvent1(std::u16string_view first, std::u16string_view second) = 0;
    virtual void SignalExplorerEvent4(std::u16string_view first, std::u16string_view second) = 0;
    virtual void SignalExplorerEvent3(std::u16string_view first, std::u16string_view second) = 0;

protected:
    ~IDTMNotification() = default;
};
