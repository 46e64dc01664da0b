// What the command worker of the DTM is told to do. Whatever talks to the multiplexer or to an instrument runs there,
// one request after the other.
#pragma once

#include "framework/base/WorkerQueue.h"
#include "framework/channels/IJob.h"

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

struct CommandRequest
{
    CommandRequestCode code;
    std::shared_ptr<IJob> job = nullptr; // Of RunCallable.
    std::uint32_t refresh = 0;           // Of RefreshInstrumentList: which one.
};

using CommandWorkerQueue = Threading::CWorkerQueue<std::unique_ptr<CommandRequest>>;
