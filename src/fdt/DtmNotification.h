// The notifications that a DTM sends to its controls. Each notification consists of a code and a text.
#pragma once

#include <cstdint>

namespace DtmNotification {
enum : std::int32_t
{
    // The notification text is a DTMInfo document with only the changed attribute, such as the DTM's state.
    DtmInfoChanged = 1,
    ExplorerEvent = 3, // The notification text is shown in the explorer view.

    // Each of the next four notifications concerns a single parameter. The notification text is the parameter's id.
    ValueReceived = 100,        // The device returned a value or an error, or the user's change was discarded.
    ValueChanged = 110,         // Sent only by third-party DTMs.
    ObservedValueChanged = 120, // The change affects other parameters, so the control must reload all displayed values.
    LayoutChanged = 130,        // Sent only by third-party DTMs.

    // Sent by COnlineConsistencyService during the consistency upload, which reads all values from the device.
    ConsistencyUploadProgress = 140, // The notification text is the progress in percent.
    ConsistencyUploadStarts = 141,
    ConsistencyUploadHasEnded = 142, // The notification text is "success", "error" or "canceled".

    // Sent by CDeviceIdentityCheck, which checks whether the expected multiplexer is connected.
    IdentityCheckStarts = 150,
    // The notification text is "1" if the expected multiplexer is connected, otherwise "2".
    IdentityCheckHasEnded = 151,

    // Sent by CParameterTransfer. The notification text can be "Success" even if the transfer failed or was cancelled.
    DownloadHasEnded = 502,
    UploadHasEnded = 503,

    // Sent by CHARTCommunicationService when a device has responded.
    CommunicationError = 550,   // The notification text is the communication status as a decimal number.
    ResponseCodeReceived = 551, // The notification text is a ResponseCodeInfo document.

    // Sent by CDTMCoreImpl to the instrument list control during a scan for instruments. For InstrumentListProgress,
    // the notification text is the progress in percent.
    InstrumentListProgress = 600,
    // Sent when the scan has ended, even if it failed. The notification text is an InstrumentList document.
    NewInstrumentList = 601,
    InstrumentListCancelled = 602,

    // Sent by CDTMCoreImpl to the online control. The notification text is an EventLog document with one event. The
    // text is empty if the DTM rejected a request to read the event log or to reset the multiplexer.
    EventLogRead = 700,
    // The reset of the multiplexer has succeeded or failed. If the DTM rejects the reset request, it sends EventLogRead
    // instead.
    ResetHasEnded = 701,

    // An edit action is a device method that runs before or after the user edits a parameter. The text of
    // EditActionPage is a MethodPage document that asks the user to wait. The control shows this page until the edit
    // action has ended.
    EditActionPage = 1600,
    EditActionHasEnded = 1601,

    // Sent by CMethodEnvironment while a device method, such as the self-test, is running.
    MethodPage = 5000,    // The notification text is a MethodPage document, which is shown to the user.
    MethodHasEnded = 5001 // Also sent by CDTMCoreImpl if it cancels a queued device method.
};
} // namespace DtmNotification
