// What a DTM tells its frame. Any thread may call. No failure comes back: it is logged, and a frame that does not want
// to know is none.
#pragma once

#include <cstdint>
#include <string_view>

class IDTMNotification
{
public:
    virtual void SignalParameterChanged() = 0;
    virtual bool SignalSaveRequest() = 0; // Whether the frame accepted.
    virtual void SignalFunctionChanged() = 0;
    virtual void SignalFunctionFinished(std::u16string_view invokeId, bool success) = 0;
    virtual void SingalApplicationClosed(std::u16string_view invokeId) = 0; // As log readers know it.
    virtual void SignalPreparedToRelease() = 0;
    virtual void SignalScanResponse(std::u16string_view reference, std::u16string_view response) = 0;
    virtual void SignalError(std::u16string_view message) = 0; // The frame shows it to the user.
    virtual void SignalOnlineStateChanged(bool isOnline) = 0;
    virtual void SignalPreparedToReleaseCommunication() = 0;

    // `show` is off in the last report: the frame may put its display away.
    virtual void SignalProgress(std::u16string_view title, std::int16_t percent, bool show) = 0;

    // After a success the data set and the device hold the same. Throw CBaseException if that cannot be noted.
    virtual void SignalUploadFinished(std::u16string_view invokeId, bool success) = 0;
    virtual void SignalDownloadFinished(std::u16string_view invokeId, bool success) = 0;

    virtual void SignalPrint(std::int32_t functionId, bool check) = 0; // With `check` only what is printable.

    // What the user changes belongs between a start and an end. Answers whether the frame accepted.
    virtual bool SignalAuditTrailTransaction(bool start) = 0;
    virtual void SignalAuditTrailEvent(std::u16string_view event) = 0;

    // For frames with an explorer view, by the places of its methods.
    virtual void SignalExplorerEvent1(std::u16string_view first, std::u16string_view second) = 0;
    virtual void SignalExplorerEvent4(std::u16string_view first, std::u16string_view second) = 0;
    virtual void SignalExplorerEvent3(std::u16string_view first, std::u16string_view second) = 0;

protected:
    ~IDTMNotification() = default;
};
