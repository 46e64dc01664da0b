// The notifications that a DTM sends to its controls. Each notification consists of a code and a text.
#pragma once

#include <cstdint>

namespace DtmNotification {
enum : std::int32_t
{
    DtmInfoChanged = 1, // Sent with a DTMInfo document that contains only the changed attribute, such as the state.
    ExplorerEvent = 3,  // Sent with the text that the explorer view shows.

    // The next four notifications are sent with the id of the parameter.
    ValueReceived = 100,        // The control must reload the value. Also sent after an error or a discarded change.
    ValueChanged = 110,         // Sent only by third-party DTMs.
    ObservedValueChanged = 120, // The change affects other parameters, so the control must reload all displayed values.
    LayoutChanged = 130,        // Sent only by third-party DTMs.

    // The consistency upload reads all values from the device.
    ConsistencyUploadProgress = 140, // Sent with the progress in percent.
    ConsistencyUploadStarts = 141,
    ConsistencyUploadHasEnded = 142, // Sent with "success", "error" or "canceled".

    IdentityCheckStarts = 150,
    IdentityCheckHasEnded = 151, // Sent with "1" if the expected multiplexer is connected, otherwise with "2".

    // These notifications can be sent with "Success" even if the transfer failed or was cancelled.
    DownloadHasEnded = 502,
    UploadHasEnded = 503,

    CommunicationError = 550,   // Sent with the communication status as a decimal number.
    ResponseCodeReceived = 551, // Sent with a ResponseCodeInfo document, which describes the device's response code.

    InstrumentListProgress = 600, // Sent with the progress of the instrument scan, in percent.
    NewInstrumentList = 601,      // Sent with an InstrumentList document, even if the scan failed.
    InstrumentListCancelled = 602,

    // Sent with an EventLog document that contains one event. An empty text means that the DTM has rejected a request
    // to read the event log or to reset the multiplexer, so the control must stop waiting.
    EventLogRead = 700,
    ResetHasEnded = 701, // Also sent if the reset failed.

    // An edit action is a device method that runs before or after the user edits a parameter.
    EditActionPage = 1600, // Sent with a MethodPage document that asks the user to wait for the edit action.
    EditActionHasEnded = 1601,

    MethodPage = 5000,    // Sent with a MethodPage document, which a running device method shows to the user.
    MethodHasEnded = 5001 // Also sent if a queued device method is cancelled.
};
} // namespace DtmNotification
