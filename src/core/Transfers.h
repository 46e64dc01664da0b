// The parameters as a whole, between the multiplexer and the data set: an upload reads them, a download writes them.
// The command worker does one transfer after the other. The frame hears of the end by the invoke id, and the user
// interfaces look at their values again.
#pragma once

#include "core/CommandRequest.h"

#include <functional>
#include <mutex>
#include <optional>

class CDTMBase;
class CMuxKX20Communication;
class IDeviceModel;
class ITransferService;

class CTransfers
{
public:
    // All of it must outlive this object. Transfers wait for their turn among the commands.
    CTransfers(CDTMBase& dtm, IDeviceModel& deviceModel, CMuxKX20Communication& communication,
               CommandWorkerQueue& commands)
        : m_dtm(dtm),
          m_deviceModel(deviceModel),
          m_communication(communication),
          m_commands(commands)
    {
    }

    void Upload(const CommandRequest& request);
    void Download(const CommandRequest& request);
    void Drop(const CommandRequest& request); // In place of the two above.

    // One that is still queued never begins, and the one that runs ends at its next parameter. Any thread.
    void Cancel(const Text& invokeId);

private:
    struct Result
    {
        bool isLocked = false; // The data set was, and is.
        bool hasSucceeded = false;
        bool isCancelled = false;
    };
    Result Run(const CommandRequest& request, ITransferService& service,
               const std::function<bool(bool& isCancelled)>& perform);

    CDTMBase& m_dtm;
    IDeviceModel& m_deviceModel;
    CMuxKX20Communication& m_communication;
    CommandWorkerQueue& m_commands;

    std::mutex m_mutex; // Guards the next two.
    ITransferService* m_running = nullptr;
    std::optional<Text> m_cancelled; // While none ran: the worker may have taken it from the queue, but not begun.
};
