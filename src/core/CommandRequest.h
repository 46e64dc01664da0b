// Requests for the command worker, the thread that communicates with the multiplexer and its instruments. It executes
// one request at a time. It also performs other long operations that would otherwise block the frame application.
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
    StopMux = 7, // Ends the optimization that ConnectMux has started.
    CloseConnection = 8,
    RefreshInstrumentList = 9,
    ReadEventLog = 10,
    RunCallable = 11,
    ResetMuxDevice = 12,
    ReportUnavailableChannels = 13
};

// A request to create a document that the frame application prints. The frame's thread waits until `isFinished` is set.
// If the document cannot be created, `document` stays empty.
struct DocumentationRequest
{
    Text functionCall;
    Text document{};
    Event isFinished{Event::Reset::Manual};
};

// A request code and the data that it needs. Each request is either executed by CDTMCoreImpl::HandleCommand or dropped
// by CDTMCoreImpl::DropCommand. Both functions notify the callers that wait for the result.
struct CommandRequest
{
    CommandRequestCode code;
    std::shared_ptr<IJob> job = nullptr; // For RunCallable.
    std::uint32_t number = 0; // RefreshInstrumentList: its sequence number. ReadEventLog: the event to acknowledge.
    Text text = {};           // The name of a method, or the invoke id of a transfer or an identity check.
    Text progId = {};         // The ProgID of the user interface that waits for the result.

    std::unique_ptr<EditRequest> edit = nullptr;                   // For InvokeFunction.
    std::shared_ptr<DocumentationRequest> documentation = nullptr; // For Print.

    // The request does not need the multiplexer. It is accepted even if the DTM cannot communicate, and it stays in the
    // queue when the communication is shut down.
    bool worksOffline = false;
};

using CommandWorkerQueue = Threading::CWorkerQueue<std::unique_ptr<CommandRequest>>;
