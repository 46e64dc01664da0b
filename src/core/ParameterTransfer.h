// Copies all parameters from the multiplexer to the data set (upload) or from the data set to the multiplexer
// (download). Transfers run on the command worker, one at a time.
//
// At the end of each transfer, the user interfaces read the parameters again, and the frame receives a notification
// with the invoke id. The frame is not notified if a running transfer is cancelled.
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
    // The arguments must outlive this object. `commands` is the queue that contains the transfer requests.
    CParameterTransfer(CDTMBase& dtm, IDeviceModel& deviceModel, CMuxKX20Communication& communication,
                       CommandWorkerQueue& commands)
        : m_dtm(dtm),
          m_deviceModel(deviceModel),
          m_communication(communication),
          m_commands(commands)
    {
    }

    void Upload(const CommandRequest& request);
    void Download(const CommandRequest& request);
    void DropTransferRequest(const CommandRequest& request); // Reports the transfer as cancelled.

    // Cancels the transfer with this invoke id. If it is still in the queue, it does not start. If it is already
    // running, it stops before its next parameter. Thread-safe.
    void Cancel(const Text& invokeId);

private:
    struct Result
    {
        bool isLocked = false; // The data set is locked. The caller must unlock it.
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

    // The invoke id of a transfer that was cancelled after the command worker had taken it from the queue but before it
    // had started.
    std::optional<Text> m_cancelledInvokeId;
};
