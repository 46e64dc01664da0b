// The codes of the notifications that a DTM sends to its user interfaces with IUpdateUI::UpdateUI(). Most notifications
// also contain a string, which the comments below describe.
#pragma once

#include <cstdint>

namespace DtmNotification {
enum : std::int32_t
{
    DtmInfo = 1,       // A DTMInfo document with the value that has changed, such as the state of the DTM.
    ExplorerEvent = 3, // The text of the event. Sent only to the explorer view of the frame.

    // Parameter changes. The string is the id of the parameter.
    ValueReceived = 100,        // The parameter has been read. Sent even if the device has not returned a value.
    ValueChanged = 110,         // Not sent by the DTMs of this program.
    ObservedValueChanged = 120, // The parameter has changed, and other parameters depend on it.
    LayoutChanged = 130,        // Not sent by the DTMs of this program.

    // The consistency upload, which reads all values from the device. Sent by COnlineConsistencyService.
    ConsistencyUploadProgress = 140, // The progress in percent.
    ConsistencyUploadStarts = 141,
    ConsistencyUploadHasEnded = 142, // "success", "error" or "canceled".

    // The identity check, which finds out whether the expected multiplexer is connected. Sent by CDeviceIdentityCheck.
    IdentityCheckStarts = 150,
    IdentityCheckHasEnded = 151, // "1" if the expected multiplexer is connected, otherwise "2".

    // Transfers between the device and the data set. Sent by CParameterTransfer. The string "Success" only means that
    // the data set is no longer locked. It is also sent after a failed transfer, sometimes following "Error" or
    // "Canceled".
    DownloadHasEnded = 502,
    UploadHasEnded = 503,

    // The status that a device returns with its response. Sent by CHARTCommunicationService.
    CommunicationError = 550, // The communication status as a decimal number.
    ResponseCode = 551,       // A ResponseCodeInfo document.

    // The scan for instruments. Sent by CDTMCoreImpl to the instrument list.
    InstrumentListProgress = 600, // The progress in percent.
    NewInstrumentList = 601,      // An InstrumentList document. Also sent if the scan has failed.
    InstrumentListCancelled = 602,

    // The event log and the reset of the multiplexer. Sent by CDTMCoreImpl to the online user interface.
    EventLogRead = 700, // An EventLog document. Empty if a request for the log or for a reset was rejected.
    ResetHasEnded = 701,

    // Edit actions, which the DTM runs before or after the user edits certain parameters. Sent by CEditSession.
    EditActionPage = 1600, // A MethodPage document.
    EditActionHasEnded = 1601,

    // Methods, such as the self-test, which show pages to the user while they run. Sent by CMethodEnvironment.
    MethodPage = 5000,    // A MethodPage document.
    MethodHasEnded = 5001 // Also sent by CDTMCoreImpl if a requested method never starts.
};
} // namespace DtmNotification
