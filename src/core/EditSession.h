// The work that open user interfaces have done on parameters without waiting for it: reads and writes, changes of the
// data set, edit actions, printing. Manage takes a request on the DTM's thread, Handle does its work on the command
// worker.
#pragma once

#include "core/EnteredValues.h"
#include "fdt/IParameterAccess.h"
#include "platform/Text.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

class CDTMBase;
class CDeviceIdentity;
class IDeviceModel;

struct EditRequest
{
    std::uint32_t store = 0;
    EditRequestKind kind{};
    Text text{};                     // That goes along with this kind.
    Text requester{};                // Who wants the read; it can be dropped by this name.
    std::uint32_t entry = 0;         // That a write brings to the device (CEnteredValues).
    std::vector<Text> auditEvents{}; // Of that entry.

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
    CEditSession(CDTMBase& dtm, IDeviceModel& deviceModel, CDeviceIdentity& identity, Queue queue);

    // Takes a value as the user has typed it. Answers why it cannot be used, or nothing.
    Text Enter(std::uint32_t store, std::uint32_t parameter, std::u16string_view value);
    void DiscardEntries(); // Those of the online store that the device has not got.

    bool Manage(EditRequest request); // False if it is refused.
    bool QueueRead(EditRequest request);
    void DropRequests(EditRequestKind kind, const std::function<bool(const EditRequest&)>& selected);

    void Handle(const EditRequest& request);
    void Abandon(const EditRequest& request); // In place of Handle. The user hears of a value that is lost.

    void SetMaximumCount(std::size_t count) { m_maximumCount = count; } // A full queue takes no more reads.

private:
    void Drop(const EditRequest& request);
    void TellNotWritten(std::uint32_t parameter) const;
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
    IDeviceModel& m_deviceModel;
    CDeviceIdentity& m_identity;
    const Queue m_queue;
    CEnteredValues m_entered;
    std::atomic<std::size_t> m_maximumCount = 20;
};
