// The notifications that a DTM sends to its controls. Each notification consists of a code and a text.
#pragma once

#include <cstdint>

namespace DtmNotification {
enum : std::int32_t
{
    DtmInfoChanged = 1, // The text is a DTMInfo document with only the changed attribute, such as the DTM's state.
    ExplorerEvent = 3,  // The text is shown in the DTM's explorer view.

    // For these notifications, the text is the parameter's id.
    ValueReceived = 100,        // The value was received or restored, or the device returned an error.
    ValueChanged = 110,         // Sent only by third-party DTMs.
    ObservedValueChanged = 120, // The parameter has changed, so the control must reload all dependent parameters.
    LayoutChanged = 130,        // Sent only by third-party DTMs.

    // Sent by COnlineConsistencyService during the consistency upload, which reads all values from the device.
    ConsistencyUploadProgress = 140, // The text is the progress in percent.
    ConsistencyUploadStarts = 141,
    ConsistencyUploadHasEnded = 142, // The text is "success", "error" or "canceled".

    // Sent by CDeviceIdentityCheck, which checks whether the expected multiplexer is connected.
    IdentityCheckStarts = 150,
    IdentityCheckHasEnded = 151, // The text is "1" if the expected multiplexer is connected, otherwise "2".

    // Sent by CParameterTransfer. The text can be "Success" even if the transfer failed or was cancelled.
    DownloadHasEnded = 502,
    UploadHasEnded = 503,

    // Sent by CHARTCommunicationService when a device has responded.
    CommunicationError = 550,   // The text is the communication status as a decimal number.
    ResponseCodeReceived = 551, // The text is a ResponseCodeInfo document.

    // Sent by CDTMCoreImpl to the instrument list control during a scan for instruments.
    InstrumentListProgress = 600, // The text is the progress in percent.
    NewInstrumentList = 601,      // The text is an InstrumentList document, which is empty if the scan failed.
    InstrumentListCancelled = 602,

    // Sent by CDTMCoreImpl to the online control.
    EventLogRead = 700,  // The text is an EventLog document with one event, or empty if the DTM rejected the request.
    ResetHasEnded = 701, // If the DTM rejects the reset, it sends EventLogRead with an empty text instead.

    // An edit action is a device method that runs before or after the user edits a parameter.
    EditActionPage = 1600, // The text is a MethodPage document that asks the user to wait.
    EditActionHasEnded = 1601,

    // Sent by CMethodEnvironment while a device method, such as the self-test, is running.
    MethodPage = 5000,    // The text is a MethodPage document, which the control shows to the user.
    MethodHasEnded = 5001 // Also sent by CDTMCoreImpl if it cancels a queued device method.
};
} // namespace DtmNotification
