// The notifications that a DTM sends to its controls. Each notification consists of a code and a text.
#pragma once

#include <cstdint>

namespace DtmNotification {
enum : std::int32_t
{
    DtmInfoChanged = 1, // Contains a DTMInfo document with only the changed attribute, such as the DTM's state.
    ExplorerEvent = 3,  // Contains the text that the explorer view shows.

    // The next four notifications contain the id of the parameter.
    ValueReceived = 100,        // The device returned a value or an error, or the user's change was discarded.
    ValueChanged = 110,         // Sent only by third-party DTMs.
    ObservedValueChanged = 120, // The change affects other parameters, so the control must reload all displayed values.
    LayoutChanged = 130,        // Sent only by third-party DTMs.

    // The consistency upload reads all values from the device.
    ConsistencyUploadProgress = 140, // Contains the progress in percent.
    ConsistencyUploadStarts = 141,
    ConsistencyUploadHasEnded = 142, // Contains "success", "error" or "canceled".

    IdentityCheckStarts = 150,
    IdentityCheckHasEnded = 151, // Contains "1" if the expected multiplexer is connected, otherwise "2".

    // These notifications can contain "Success" even if the transfer failed or was cancelled.
    DownloadHasEnded = 502,
    UploadHasEnded = 503,

    CommunicationError = 550,   // Contains the communication status as a decimal number.
    ResponseCodeReceived = 551, // Contains a ResponseCodeInfo document.

    InstrumentListProgress = 600, // Contains the progress of the scan for instruments in percent.
    NewInstrumentList = 601,      // Contains an InstrumentList document. Also sent if the scan failed.
    InstrumentListCancelled = 602,

    // Contains an EventLog document with one event, or nothing if the DTM rejected a request to read the event log
    // or to reset the multiplexer.
    EventLogRead = 700,
    ResetHasEnded = 701, // Also sent if the reset of the multiplexer failed.

    // An edit action is a device method that runs before or after the user edits a parameter.
    EditActionPage = 1600, // Contains a MethodPage document, which is shown until the edit action has ended.
    EditActionHasEnded = 1601,

    MethodPage = 5000,    // Contains a MethodPage document, which a running device method shows to the user.
    MethodHasEnded = 5001 // Also sent if a queued device method is cancelled.
};
} // namespace DtmNotification
