// The requests that the command worker executes, one at a time. This thread communicates with the multiplexer and its
// instruments, and does other work that would block the frame application for too long.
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
    StopMux = 7, // Releases the reference to the parent that ConnectMux keeps.
    CloseConnection = 8,
    RefreshInstrumentList = 9,
    ReadEventLog = 10,
    RunCallable = 11,
    ResetMuxDevice = 12,
    ReportUnavailableChannels = 13
};

// Asks the command worker for a document that the frame application will print. The frame's thread waits for
// `isFinished`. If the document cannot be created, `document` stays empty.
struct DocumentationRequest
{
    Text functionCall;
    Text document{};
    Event isFinished{Event::Reset::Manual};
};

// CDTMCoreImpl::HandleCommand() executes a request, and CDTMCoreImpl::DropCommand() cancels it. Both functions notify
// the callers that are waiting for the result.
struct CommandRequest
{
    CommandRequestCode code;
    std::shared_ptr<IJob> job = nullptr;    // For RunCallable.
    std::uint32_t refreshOrEventNumber = 0; // The sequence number of a refresh, or the event to acknowledge.
    Text methodNameOrInvokeId = {}; // The device method to run, or the invoke id of a transfer or identity check.
    Text methodControlProgId = {};  // For MethodInteraction: the user interface that shows the method's pages.

    std::unique_ptr<EditRequest> editRequest = nullptr;            // For InvokeFunction.
    std::shared_ptr<DocumentationRequest> documentation = nullptr; // For Print.

    // True if the request does not need the multiplexer. Such a request is accepted even while the DTM is offline, and
    // it stays in the queue when the communication shuts down.
    bool worksOffline = false;
};

using CommandWorkerQueue = Threading::CWorkerQueue<std::unique_ptr<CommandRequest>>;
