// Requests to the command worker. This thread does everything that would block the frame application for too long, such
// as communicating with the multiplexer. It executes one request at a time.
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

// Asks the command worker to create a document for printing. `isFinished` is set when the request has been executed or
// cancelled. If there is no document, `document` stays empty.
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
    std::shared_ptr<IJob> job = nullptr; // For RunCallable.

    // For RefreshInstrumentList: the sequence number of the refresh. For ReadEventLog: the event to acknowledge.
    std::uint32_t refreshOrEventNumber = 0;

    // For MethodInteraction: the name of the device method. For uploads, downloads and identity checks: the invoke id.
    Text methodNameOrInvokeId = {};
    Text methodControlProgId = {}; // For MethodInteraction: the user interface that shows the method's pages.

    std::unique_ptr<EditRequest> editRequest = nullptr;            // For InvokeFunction.
    std::shared_ptr<DocumentationRequest> documentation = nullptr; // For Print.

    // True if the request does not need the multiplexer. Such a request is accepted even while the DTM is offline, and
    // it stays in the queue when the communication shuts down.
    bool worksOffline = false;
};

using CommandWorkerQueue = Threading::CWorkerQueue<std::unique_ptr<CommandRequest>>;
