// The notifications that a DTM sends to its frame. Thread-safe. Unless a comment says otherwise, failures are logged,
// but not reported to the caller. Notifications that the frame does not support are skipped.
#pragma once

#include <cstdint>
#include <string_view>

class IDTMNotification
{
public:
    virtual void SignalParameterChanged() = 0;
    virtual bool SignalSaveRequest() = 0; // Returns true if the frame has accepted the request.
    virtual void SignalFunctionChanged() = 0;
    virtual void SignalFunctionFinished(std::u16string_view invokeId, bool success) = 0;
    virtual void SingalApplicationClosed(std::u16string_view invokeId) = 0; // The logs contain the same misspelling.
    virtual void SignalPreparedToRelease() = 0;
    virtual void SignalScanResponse(std::u16string_view reference, std::u16string_view response) = 0;
    virtual void SignalError(std::u16string_view message) = 0; // The frame shows the message to the user.
    virtual void SignalOnlineStateChanged(bool isOnline) = 0;
    virtual void SignalPreparedToReleaseCommunication() = 0;

    // `show` must be false in the last report of an operation, so that the frame closes its progress display.
    virtual void SignalProgress(std::u16string_view title, std::int16_t percent, bool show) = 0;

    // If `success` is true, these functions also mark the DTM's data set as identical to the data in the device. They
    // throw CBaseException if this fails.
    virtual void SignalUploadFinished(std::u16string_view invokeId, bool success) = 0;
    virtual void SignalDownloadFinished(std::u16string_view invokeId, bool success) = 0;

    // Asks the frame to print the document that belongs to a function. If `check` is true and the function cannot be
    // printed, only logs an error.
    virtual void SignalPrint(std::int32_t functionId, bool check) = 0;

    // The audit trail is the frame's record of the changes that users make. These changes must be reported within a
    // transaction. SignalAuditTrailTransaction starts or ends a transaction, and returns true on success.
    virtual bool SignalAuditTrailTransaction(bool start) = 0;
    virtual void SignalAuditTrailEvent(std::u16string_view event) = 0;

    // These notifications are for frames with an explorer view. The number in each name is the position of the method
    // in IExplorerEvents.
    virtual void SignalExplorerEvent1(std::u16string_view first, std::u16string_view second) = 0;
    virtual void SignalExplorerEvent4(std::u16string_view first, std::u16string_view second) = 0;
    virtual void SignalExplorerEvent3(std::u16string_view first, std::u16string_view second) = 0;

protected:
    ~IDTMNotification() = default;
};
