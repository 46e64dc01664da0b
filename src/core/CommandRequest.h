// What the command worker of the DTM is told to do. Whatever talks to the multiplexer or to an instrument runs there,
// one request after the other, and so does what would keep the frame's thread for long.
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
    InvokeFunction = 3, // Of an edit session.
    Print = 4,
    MethodInteraction = 5,
    ConnectMux = 6,
    StopMux = 7,
    CloseConnection = 8,
    RefreshInstrumentList = 9,
    ReadEventLog = 10,
    RunCallable = 11,
    ResetMuxDevice = 12,
    ReportUnavailableChannels = 13
};

// A document that the frame's thread waits for. It stays empty if it could not be written.
struct DocumentationRequest
{
    Text functionCall;
    Text document{};
    Event isFinished{Event::Reset::Manual};
};

// A code comes with the data that it needs. Each request is either handled or dropped, and in both cases whoever waits
// for it hears of its end: see HandleCommand and DropCommand of the DTM.
struct CommandRequest
{
    CommandRequestCode code;
    std::shared_ptr<IJob> job = nullptr; // Of RunCallable.
    std::uint32_t number = 0; // Of RefreshInstrumentList: which one. Of ReadEventLog: the acknowledged event.
    Text text = {};           // The name of a method, or the invoke id of a transfer or an identity check.
    Text window = {};         // The ProgID of the user interface that waits for the result.

    std::unique_ptr<EditRequest> edit = nullptr;                   // Of InvokeFunction.
    std::shared_ptr<DocumentationRequest> documentation = nullptr; // Of Print.

    // It needs no multiplexer: it is taken in the state Configured, too, and the end of the communication leaves it
    // alone.
    bool isOffline = false;
};

using CommandWorkerQueue = Threading::CWorkerQueue<std::unique_ptr<CommandRequest>>;
