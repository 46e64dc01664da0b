// The notifications that a DTM sends to its controls with IUpdateUI::UpdateUI(). The comments describe the text of each
// notification.
#pragma once

#include <cstdint>

namespace DtmNotification {
enum : std::int32_t
{
    DtmInfoChanged = 1, // A DTMInfo document with only the attribute that changed, e.g. the DTM's state.
    ExplorerEvent = 3,  // The text to show in the DTM's explorer view.

    // The text of these notifications is the id of the parameter.
    ValueReceived = 100,        // Sent after each read, even if the device returned no value.
    ValueChanged = 110,         // Our DTMs never send this, but third-party DTMs can.
    ObservedValueChanged = 120, // Other parameters depend on the changed parameter. The control must reload them.
    LayoutChanged = 130,        // Our DTMs never send this, but third-party DTMs can.

    // Sent by COnlineConsistencyService during the consistency upload, which reads all values from the device.
    ConsistencyUploadProgress = 140, // The progress in percent.
    ConsistencyUploadStarts = 141,
    ConsistencyUploadHasEnded = 142, // "success", "error" or "canceled".

    // Sent by CDeviceIdentityCheck, which checks whether the expected multiplexer is connected.
    IdentityCheckStarts = 150,
    IdentityCheckHasEnded = 151, // "1" if the expected multiplexer is connected, "2" if not.

    // Sent by CParameterTransfer. The text can be "Success" even if the transfer failed or was canceled, so do not rely
    // on it.
    DownloadHasEnded = 502,
    UploadHasEnded = 503,

    // Sent by CHARTCommunicationService to report the status in a device's response.
    CommunicationError = 550,   // The communication status as a decimal number.
    ResponseCodeReceived = 551, // A ResponseCodeInfo document.

    // Sent by CDTMCoreImpl to the instrument list control during a scan for instruments.
    InstrumentListProgress = 600, // The progress in percent.
    NewInstrumentList = 601,      // An InstrumentList document. After a failed scan, it contains no instruments.
    InstrumentListCancelled = 602,

    // Sent by CDTMCoreImpl to the online control. The text of EventLogRead is an EventLog document with one event, or
    // empty if the DTM refused to read the event log or reset the multiplexer.
    EventLogRead = 700,
    ResetHasEnded = 701,

    // Some parameters have an edit action: a device method that runs before or after the user edits the value.
    // CEditSession sends these notifications when it queues the edit action and when the edit action has ended.
    EditActionPage = 1600, // A MethodPage document.
    EditActionHasEnded = 1601,

    // Sent by CMethodEnvironment while a device method, such as the self-test, is running.
    MethodPage = 5000,    // A MethodPage document, which the control shows to the user.
    MethodHasEnded = 5001 // Also sent if a queued method never starts.
};
} // namespace DtmNotification
