// Requests to the command worker: the thread that does all slow work, such as communicating with the multiplexer. It
// executes one request at a time.
#pragma once

#include "core/EditSession.h"
#include "framework/base/WorkerQueue.h"
#include "framework/channels/IJob.h"
#include "platform/Text.h"

#include <cstdint>
#include <memory>

enum class CommandRequestCode : std::uint32_t
{
    UploadParameters = 0,
    DownloadParameters = 1,
    CheckDeviceIdentity = 2,
    InvokeFunction = 3, // Executes an EditRequest.
    Print = 4,
    MethodInteraction = 5,
    ConnectMux = 6,
    StopMux = 7, // Releases the reference to the communication DTM that ConnectMux acquired.
    CloseConnection = 8,
    RefreshInstrumentList = 9,
    ReadEventLog = 10,
    RunCallable = 11,
    ResetMuxDevice = 12,
    ReportUnavailableChannels = 13
};

// A request to create a document for printing.
struct DocumentationRequest
{
    Text functionCall;
    Text document{};                        // Empty if no document could be created.
    Event isFinished{Event::Reset::Manual}; // Set when the request has been executed or cancelled.
};

// CDTMCoreImpl::HandleCommand() executes a request, and CDTMCoreImpl::DropCommand() cancels it. Both functions notify
// the callers that are waiting for the result.
struct CommandRequest
{
    CommandRequestCode code;
    std::shared_ptr<IJob> job = nullptr; // For RunCallable.

    // For RefreshInstrumentList: the number of the refresh, which shows whether it has been cancelled. For
    // ReadEventLog: the event to acknowledge.
    std::uint32_t refreshOrEventNumber = 0;

    // The device method (MethodInteraction), or the invoke id (uploads, downloads and identity checks).
    Text methodNameOrInvokeId = {};
    Text methodControlProgId = {}; // For MethodInteraction: the user interface that shows the device method's pages.

    std::unique_ptr<EditRequest> editRequest = nullptr;            // For InvokeFunction.
    std::shared_ptr<DocumentationRequest> documentation = nullptr; // For Print.

    // True if the request does not need the multiplexer. It can then be queued while the DTM is offline, and is not
    // cancelled when the communication shuts down.
    bool worksOffline = false;
};

using CommandWorkerQueue = Threading::CWorkerQueue<std::unique_ptr<CommandRequest>>;
