// Handles requests from the open user interfaces, for example to read or write a parameter.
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
    std::uint32_t storeId = 0;
    EditRequestKind kind{};
    Text argument{};                 // For example, the id of the parameter to read or write.
    Text requester{};                // For a read: the user interface that sent the request and can cancel it.
    std::uint32_t entryNumber = 0;   // For a write: identifies the entered value in CUnsentValues.
    std::vector<Text> auditEvents{}; // For a write: logged once the device accepts the value.

    bool NeedsDevice() const;
};

class CEditSession
{
public:
    // Functions that access the queue of the command worker thread.
    struct QueueAccess
    {
        std::function<bool(EditRequest request, bool atFront)> push; // Returns false if the request is rejected.

        // Removes and returns all matching requests.
        std::function<std::vector<EditRequest>(const std::function<bool(const EditRequest&)>& isMatch)> takeMatching;
        std::function<std::size_t()> getCount;
    };

    // The arguments must outlive this object.
    CEditSession(CDTMBase& dtm, IDeviceModel& deviceModel, CDeviceIdentityCheck& identityCheck, QueueAccess queue);

    // Stores the value without sending it to the device. Returns an error message if the value is invalid.
    Text EnterValue(std::uint32_t store, std::uint32_t parameter, std::u16string_view value);

    void DiscardUnsentValues();

    // Must be called on the DTM's thread. Returns false if the request is rejected, or if it should run an edit action
    // and there is none. A successful CancelConsistencyUpload request also returns false.
    bool SubmitRequest(EditRequest request);
    bool QueueRead(EditRequest request);
    void DropRequests(EditRequestKind kind, const std::function<bool(const EditRequest&)>& isMatch);

    void HandleRequest(const EditRequest& request); // Must be called on the command worker thread.

    // Must be called for each accepted request that will not be executed.
    void DropRequestAndReportLoss(const EditRequest& request);

    // Once this many requests are waiting, SubmitRequest() rejects less important requests, such as reads.
    void SetSoftQueueLimit(std::size_t length) { m_softQueueLimit = length; }

private:
    void CleanUpDroppedRequest(const EditRequest& request);
    void NotifyWriteFailed(std::uint32_t parameter) const;
    bool QueueWrite(EditRequest request);

    // Edit actions are device methods that run before or after the user edits a parameter.
    bool QueueEditAction(EditRequest request);
    bool NeedsEditAction(const EditRequest& request) const;
    void HandleDataSetRequest(const EditRequest& request);
    void HandleDeviceRequest(const EditRequest& request);
    void WriteToDevice(const EditRequest& request);
    void ExecuteEditAction(const EditRequest& request);
    void AcceptDataSetChanges();
    void DiscardDataSetChanges();
    void RegisterFunctionDocumentation(const Text& document);
    void NotifyEditActionEnded() const; // Closes the message that the user interfaces show during an edit action.

    CDTMBase& m_dtm;
    IDeviceModel& m_deviceModel;
    CDeviceIdentityCheck& m_identityCheck;
    const QueueAccess m_queue;
    CUnsentValues m_unsentValues;
    std::atomic<std::size_t> m_softQueueLimit = 20;
};
