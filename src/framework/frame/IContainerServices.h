// The requests that a DTM sends to its frame. Thread-safe. Unless a comment says otherwise, a function that fails logs
// the error and returns as if the frame had rejected the request.
//
// The frame identifies each DTM by its system tag, which is a unique string.
#pragma once

#include "fdt/IFdtContainer.h"
#include "platform/ComPtr.h"

#include <vector>

class IContainerServices
{
public:
    // These functions return true if the frame accepts the request.
    //
    // Exception: if `sendLater` is true, CloseActiveXRequest() only queues the request for the DTM's thread, and
    // returns true if the request has been queued.
    virtual bool OpenActiveXRequest(std::u16string_view functionCall) = 0;
    virtual bool CloseActiveXRequest(std::u16string_view invokeId, bool sendLater) = 0;
    virtual bool LockDataSet() = 0;
    virtual bool UnlockDataSet() = 0;

    // GetDTMForSystemTag() returns null if the DTM is not available. Call ReleaseDTMForSystemTag() when you no longer
    // need the DTM.
    virtual ComPtr<IUnknown> GetDTMForSystemTag(std::u16string_view systemTag) = 0;
    virtual bool ReleaseDTMForSystemTag(std::u16string_view systemTag) = 0;

    // Returns true if the DTM `systemTag` requires the protocol `protocolId`.
    virtual bool IsProtocolRequired(std::u16string_view systemTag, std::u16string_view protocolId) = 0;

    // Appends the system tags of all DTMs that are connected to a channel of the DTM `parentSystemTag`.
    virtual void GetLinkedDTMs(std::u16string_view parentSystemTag, std::u16string_view channelPath,
                               std::vector<Text>& linkedSystemTags) = 0;

    // Asks the frame to show a message to the user. Returns the document with the user's answer, or an empty string on
    // failure.
    virtual Text UserDialog(std::u16string_view messageDocument) = 0;

    // Returns a pointer for the calling thread, or null if there is no frame.
    virtual ComPtr<IFdtContainer> GetContainer() const = 0;

    // Appends the system tags of the child DTMs that are connected to a channel of this DTM. Throws CBaseException on
    // failure.
    virtual void GetChildren(std::u16string_view channelId, std::vector<Text>& childSystemTags) = 0;

    // Both functions throw CBaseException on failure. The frame defines the format of `child` and of the string that
    // CreateChild() returns.
    virtual void DeleteChild(std::u16string_view channelId, std::u16string_view child) = 0;
    virtual Text CreateChild(std::u16string_view channelId, std::u16string_view child) = 0;

protected:
    ~IContainerServices() = default;
};
