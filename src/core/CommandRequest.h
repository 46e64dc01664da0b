// What the command worker of the DTM is told to do. Whatever talks to the multiplexer or to an instrument runs there,
// one request after the other, and so does what would keep the frame's thread for long.
#pragma once

#include "framework/base/WorkerQueue.h"
#include "framework/channels/IJob.h"
#include "platform/Text.h"

#include <cstdint>
#include <memory>

enum class CommandRequestCode : std::uint32_t
{
    ConnectMux = 6,
    StopMux = 7,
    CloseConnection = 8,
    RefreshInstrumentList = 9,
    RunCallable = 11,
    ReportUnavailableChannels = 13
};

// A code comes with the data that it needs. Each request is either handled or dropped, and in both cases whoever waits
// for it hears of its end: see HandleCommand and DropCommand of the DTM.
struct CommandRequest
{
    CommandRequestCode code;
    std::shared_ptr<IJob> job = nullptr; // Of RunCallable.
    std::uint32_t number = 0;            // Of RefreshInstrumentList: which one. Else an id, of a parameter for instance.
    Text text = {};                      // Such as the name of a method.
    Text window = {};                    // The ProgID of the user interface that waits for the result.

    // It needs no multiplexer: it is taken in the state Configured, too, and the end of the communication leaves it alone.
    bool isOffline = false;
};

using CommandWorkerQueue = Threading::CWorkerQueue<std::unique_ptr<CommandRequest>>;
