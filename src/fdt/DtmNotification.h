// What a DTM tells its user interfaces: the codes of IUpdateUI::UpdateUI. Beside each stand the text that comes with
// it, if there is one, and who sends it.
#pragma once

#include <cstdint>

namespace DtmNotification {
enum : std::int32_t
{
    DtmInfo = 1,       // A DTMInfo document with what has changed. TellDTMInfo; CDTMCoreImpl for the language.
    ExplorerEvent = 3, // The text of the event. FrameNotification, to the explorer view of the frame alone.

    // About the values of a store.
    ValueReceived = 100,        // The parameter's id. CVirtualMemory; CCommandAssembler if the device has not sent it.
    ValueChanged = 110,         // The same. No DTM of this program sends it.
    ObservedValueChanged = 120, // The parameter's id. CVirtualMemory, if other values follow from this one.
    LayoutChanged = 130,        // Nor this.

    // All values are read from the device, so that they fit together. COnlineConsistencyService.
    ConsistencyUploadProgress = 140, // In percent.
    ConsistencyUploadStarts = 141,
    ConsistencyUploadHasEnded = 142, // "success", "error" or "canceled".

    // Is the right multiplexer connected? CDeviceIdentity.
    IdentityCheckStarts = 150,
    IdentityCheckHasEnded = 151, // "1" if it is, "2" if not.

    // Between device and data set. CTransfers.
    DownloadHasEnded = 502, // "Success" whenever the data set is free again. "Error" or "Canceled" come before it.
    UploadHasEnded = 503,   // The same.

    // What a device has answered. CHARTCommunicationService.
    CommunicationError = 550, // The communication status.
    ResponseCode = 551,       // A ResponseCodeInfo document.

    // To the instrument list. CDTMCoreImpl.
    InstrumentListProgress = 600, // In percent.
    NewInstrumentList = 601,      // An InstrumentList document, also after a failure.
    InstrumentListCancelled = 602,

    // To the online user interface. CDTMCoreImpl.
    EventLogRead = 700, // An EventLog document; empty if the request was refused.
    ResetHasEnded = 701,

    // What a parameter has done before or after an edit. CEditSession.
    EditActionPage = 1600, // A MethodPage document.
    EditActionHasEnded = 1601,

    // A method of the device. CMethodEnvironment; CDTMCoreImpl for one that has never begun.
    MethodPage = 5000, // A MethodPage document.
    MethodHasEnded = 5001
};
} // namespace DtmNotification
