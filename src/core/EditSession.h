// Executes requests from the open user interfaces: reading and writing parameters, changing the data set, running edit
// actions, and printing. An edit action is a method that runs before or after a parameter is edited.
//
// The user interfaces do not wait for the result. SubmitRequest() accepts a request on the DTM's thread and puts it
// into a queue, and HandleRequest() executes it later on the command worker.
#pragma once

#include "core/UnsentValues.h"
#include "fdt/IParameterAccess.h"
#include "platform/Text.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

class CDTMBase;
class CDeviceIdentityCheck;
class IDeviceModel;

struct EditRequest
{
    std::uint32_t store = 0;
    EditRequestKind kind{};
    Text argument{};                 // See EditRequestKind.
    Text requester{};                // For a read: the id of the sender, which can then cancel its reads.
    std::uint32_t entryNumber = 0;   // For a write: the sequence number of the value. See CUnsentValues.
    std::vector<Text> auditEvents{}; // Logged after the device has accepted the value.

    bool NeedsDevice() const;
};

class CEditSession
{
public:
    // Functions that access the command worker's queue. `push` returns false if the queue rejects the request.
    // `takeMatching` removes the selected requests from the queue and returns them.
    struct Queue
    {
        std::function<bool(EditRequest request, bool atFront)> push;
        std::function<std::vector<EditRequest>(const std::function<bool(const EditRequest&)>& selected)> takeMatching;
        std::function<std::size_t()> getCount;
    };

    // The arguments must outlive this object.
    CEditSession(CDTMBase& dtm, IDeviceModel& deviceModel, CDeviceIdentityCheck& identityCheck, Queue queue);

    // Stores a value that the user has entered. The value is sent to the device later, by a write request. Returns an
    // error text, or an empty string if the value is valid.
    Text EnterValue(std::uint32_t store, std::uint32_t parameter, std::u16string_view value);

    // Discards all values that the user has entered for the device but that have not been sent yet.
    void DiscardUnsentValues();

    // Queues a request. Requests that cancel something are executed immediately. Returns false if the request is
    // rejected. A Cancel request with the text "CancelConsistencyUpload" always returns false, although it is executed.
    bool SubmitRequest(EditRequest request);
    bool QueueRead(EditRequest request);
    void DropRequests(EditRequestKind kind, const std::function<bool(const EditRequest&)>& selected);

    void HandleRequest(const EditRequest& request);

    // Must be called if an accepted request will not be executed. If the request would have written a value that the
    // user has entered, shows an error message, because this value is lost.
    void DropRequestAndReportLoss(const EditRequest& request);

    // If the queue has reached this length, SubmitRequest() accepts only the user's changes and requests that cancel
    // something.
    void SetMaximumQueueLength(std::size_t length) { m_maximumQueueLength = length; }

private:
    void DropRequest(const EditRequest& request);
    void NotifyWriteFailed(std::uint32_t parameter) const;
    bool QueueWrite(EditRequest request);
    bool QueueEditAction(EditRequest request);
    bool HasEditAction(const EditRequest& request) const;
    void HandleOfflineRequest(const EditRequest& request);
    void HandleOnlineRequest(const EditRequest& request);
    void WriteToDevice(const EditRequest& request);
    void ExecuteEditAction(const EditRequest& request);
    void AcceptOfflineChanges();
    void DiscardOfflineChanges();
    void RegisterDocumentation(const Text& document);
    void NotifyEditActionEnded() const; // The user interfaces then close the page of the action.

    CDTMBase& m_dtm;
    IDeviceModel& m_deviceModel;
    CDeviceIdentityCheck& m_identityCheck;
    const Queue m_queue;
    CUnsentValues m_unsentValues;
    std::atomic<std::size_t> m_maximumQueueLength = 20;
};
