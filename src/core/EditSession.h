// The work that open user interfaces have done on parameters without waiting for it: reads and writes, changes of the
// data set, edit actions, printing. Manage takes a request on the DTM's thread, Handle does its work on the command
// worker.
#pragma once

#include "platform/Text.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

class CDTMBase;
class CDeviceIdentity;
class IDeviceModel;

enum class EditAction : std::int32_t
{
    ResetReads = 0, // Begins a session.
    Cancel = 1,     // The consistency upload, if the text says so.
    AcceptChanges = 2,
    DiscardChanges = 3,
    ReadParameter = 4,
    WriteParameter = 5,
    DropReads = 6,
    DropWrites = 7,
    Print = 8,
    UserDocumentation = 9,
    AuditTrailEvent = 11,
    PreEditActions = 12, // The text is a ListOfControls document.
    PostEditAction = 13,
    ExecuteCommand = 14, // The text is a CommandIdentifier document.
};

struct EditRequest
{
    std::uint32_t store = 0;
    EditAction action{};
    Text text{};                       // The id of a parameter or of a function, or a document.
    Text requester{};                  // Who wants the read; it can be dropped by this name.
    std::vector<std::uint8_t> value{}; // That is written to the device.
    std::vector<Text> auditEvents{};   // Of that value.

    bool NeedsDevice() const;
};

class CEditSession
{
public:
    // The command worker's queue. Requests that are taken back are not handled any more.
    struct Queue
    {
        std::function<bool(EditRequest request, bool first)> push; // False if it is refused.
        std::function<std::vector<EditRequest>(const std::function<bool(const EditRequest&)>& selected)> take;
        std::function<std::size_t()> getCount;
    };

    // All of it must outlive this object.
    CEditSession(CDTMBase& dtm, IDeviceModel& model, CDeviceIdentity& identity, Queue queue)
        : m_dtm(dtm),
          m_model(model),
          m_identity(identity),
          m_queue(std::move(queue))
    {
    }

    bool Manage(EditRequest request); // False if it is refused.
    bool QueueRead(EditRequest request);
    void DropRequests(EditAction action, const std::function<bool(const EditRequest&)>& selected);

    void Handle(const EditRequest& request);
    void Drop(const EditRequest& request); // In place of Handle.

    void SetMaximumCount(std::size_t count) { m_maximumCount = count; } // A full queue takes no more reads.

private:
    bool Write(EditRequest request);
    bool RunEditAction(EditRequest request);
    bool HasEditAction(const EditRequest& request) const;
    void HandleOffline(const EditRequest& request);
    void HandleOnline(const EditRequest& request);
    void WriteToDevice(const EditRequest& request);
    void ExecuteEditAction(const EditRequest& request);
    void AcceptOfflineChanges();
    void DiscardOfflineChanges();
    void RegisterDocumentation(const Text& document);
    void EndEditAction() const; // Its page in the user interfaces goes.

    CDTMBase& m_dtm;
    IDeviceModel& m_model;
    CDeviceIdentity& m_identity;
    const Queue m_queue;
    std::atomic<std::size_t> m_maximumCount = 20;
};
