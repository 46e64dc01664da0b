// Requests for the command worker, the thread that runs slow operations, such as communicating with the multiplexer.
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
    InvokeFunction = 3, // A request from a user interface, for example to read or write a parameter.
    Print = 4,
    MethodInteraction = 5,
    ConnectMux = 6,
    StopMux = 7, // Releases the communication interface stored by ConnectMux.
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

// CDTMCoreImpl::HandleCommand() executes a request, and CDTMCoreImpl::DropCommand() cancels it.
struct CommandRequest
{
    CommandRequestCode code;
    std::shared_ptr<IJob> job = nullptr; // For RunCallable.

    // For RefreshInstrumentList: the sequence number of this refresh. For ReadEventLog: the event to acknowledge.
    std::uint32_t refreshOrEventNumber = 0;

    // The device method to run, or the id that identifies an upload, download or identity check.
    Text methodNameOrInvokeId = {};
    Text methodControlProgId = {}; // For MethodInteraction: the user interface that shows the device method's pages.

    std::unique_ptr<EditRequest> editRequest = nullptr;            // For InvokeFunction.
    std::shared_ptr<DocumentationRequest> documentation = nullptr; // For Print.

    // True if the request can be executed even while the DTM is offline or is shutting down its communication.
    bool worksOffline = false;
};

using CommandWorkerQueue = Threading::CWorkerQueue<std::unique_ptr<CommandRequest>>;
