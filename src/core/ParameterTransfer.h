// Transfers all parameters between the multiplexer and the data set. Runs on the command worker thread.
#pragma once

#include "core/CommandRequest.h"

#include <functional>
#include <mutex>
#include <optional>

class CDTMBase;
class CMuxKX20Communication;
class IDeviceModel;
class ITransferService;

class CParameterTransfer
{
public:
    // The arguments must outlive this object. `commands` is the queue from which Cancel() removes transfers that have
    // not started yet.
    CParameterTransfer(CDTMBase& dtm, IDeviceModel& deviceModel, CMuxKX20Communication& communication,
                       CommandWorkerQueue& commands)
        : m_dtm(dtm),
          m_deviceModel(deviceModel),
          m_communication(communication),
          m_commands(commands)
    {
    }

    // Both functions report the result to the frame application, unless the transfer is cancelled while it is running.
    void Upload(const CommandRequest& request);   // From the multiplexer to the data set.
    void Download(const CommandRequest& request); // From the data set to the multiplexer.

    // Notifies the frame application and the user interfaces that a queued transfer will not run.
    void DropTransferRequest(const CommandRequest& request);

    // Cancels a transfer. A running transfer stops after the current parameter. Thread-safe.
    void Cancel(const Text& invokeId);

private:
    struct Result
    {
        bool isDataSetLocked = false; // If true, the caller must unlock the data set.
        bool hasSucceeded = false;
        bool isCancelled = false;
    };
    Result RunTransfer(const CommandRequest& request, ITransferService& service,
                       const std::function<bool(bool& isCancelled)>& perform);

    CDTMBase& m_dtm;
    IDeviceModel& m_deviceModel;
    CMuxKX20Communication& m_communication;
    CommandWorkerQueue& m_commands;

    std::mutex m_mutex; // Guards the members below.
    ITransferService* m_runningTransfer = nullptr;

    // Set if a transfer is cancelled after it has left the queue, but before it starts.
    std::optional<Text> m_invokeIdCancelledBeforeStart;
};
